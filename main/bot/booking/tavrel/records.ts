import * as v from 'valibot'

// Tavrel's answers, as far as they are read here. What a record lacks keeps nobody from using the rest of it.

const text = v.nullish(v.string(), '')
const id = v.union([v.string(), v.number()])
const listOf = <Entry>(entry: v.GenericSchema<unknown, Entry>) => v.nullish(v.array(entry), [])

/** A weekday's hours: of a shift in `working_days`, of a break in `working_times`. */
const workingTime = v.object({
  /** 1 is Sunday. */
  day: id,
  start: text,
  end: text,
})
export type WorkingTime = v.InferOutput<typeof workingTime>

const staff = v.object({ id, name: text })
export type TavrelStaff = v.InferOutput<typeof staff>

/** Days such as "2027-9-7", in a list or in a text. */
const holidays = v.pipe(
  v.optional(v.unknown(), ''),
  v.transform((days): string[] => String(days).match(/\d{4}-\d\d?-\d\d?/g) ?? []),
)

export const businessAnswer = v.object({
  business: listOf(v.object({ slug: text, uid: id, email: v.string(), user_id: id, holidays })),
  staffs: listOf(staff),
  /** Without a start it is a day off. */
  working_days: listOf(v.object({ ...workingTime.entries, staff_id: v.optional(v.unknown()) })),
  working_times: listOf(workingTime),
})
type BusinessAnswer = v.InferOutput<typeof businessAnswer>

export interface TavrelBusiness {
  dadosMasterTavrel: BusinessAnswer['business'][number]
  funcionariosDoMasterTavrel: TavrelStaff[]
  dadosWorkingDaysMasterTavrel: BusinessAnswer['working_days']
  dadosWorkingTimesMasterTavrel: WorkingTime[]
  holidaysMasterTavrel: string[]
}

const service = v.object({
  id,
  name: text,
  duration: v.pipe(v.nullish(id, 0), v.transform(Number)),
  /** "hour" or "minute" */
  duration_type: text,
})
export type TavrelService = v.InferOutput<typeof service>
export const servicesAnswer = v.object({ services: listOf(service) })

export const customerAnswer = v.object({ customers: listOf(v.object({ id })), error: v.optional(v.unknown()) })

const appointment = v.object({
  id,
  /** "YYYY-MM-DD" */
  date: text,
  /** "HH:MM-HH:MM"; an appointment without it is not listed. */
  time: text,
  note: text,
  service_id: v.nullish(id, ''),
  staff_id: v.nullish(id, ''),
})
export type TavrelAppointment = v.InferOutput<typeof appointment>
/** A customer without appointments may get an error in place of the list. */
export const appointmentsAnswer = v.object({ appointments: listOf(appointment) })

/** Tavrel's answer to a wish. */
export const decision = v.object({
  success: v.pipe(v.optional(v.unknown()), v.transform(Boolean)),
  error: v.optional(v.unknown()),
  meet_link: text,
  /** Other times on offer: the one that was asked for is taken. */
  horarios_disponiveis: v.nullish(v.array(v.string())),
})
export type Decision = Partial<v.InferOutput<typeof decision>>

/** A cancellation is confirmed by naming no error. */
export const cancellation = v.pipe(
  v.object({ error: v.optional(v.unknown()) }),
  v.transform(({ error }): Decision => ({ success: !error })),
)
