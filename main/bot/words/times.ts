/** Whether a text may name a day or an hour, so that it is worth a model's time. */
export const mayNameTime = (text: string): boolean =>
  /\d|hoje|meio.?dia|mediod[ií]a|(?<!\p{L})(hj|amn\p{L}*|seg|ter|qua|qui|sex|s[áa]b|mon|tues?|weds?|thu(rs?)?|fri|sat|tmrw)(?!\p{L})|semana|week|night|noon|morning|amanh|segunda|ter[çc]a|quarta|quinta|sexta|s[áa]bado|domingo|day|tomorrow|hoy|ahorita|ma[ñn]ana|lunes|martes|mi[ée]rcoles|jueves|viernes/iu.test(
    text,
  )
