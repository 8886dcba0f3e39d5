/** What the services that keep records hold, each in the form in which it answers. */
export interface WorldRecords {
  calendar: CalendarRecords
  bookings: BookingRecords
  billing: BillingRecords
  site: SiteRecords
}

/**
 * What goes wrong at a service. The first entry that fits a request counts; one that says nothing else lets the request
 * through: `[{ times: 2 }, { status: 503, times: 1 }]` fails the third one.
 */
export interface Failure {
  /** Only requests whose path contains this; it can begin with the method: "POST /www". */
  path?: string
  /** Only requests whose body contains this. */
  holds?: string
  /** The answer in place of the usual one. 0 carries out the request and cuts the line: the answer is lost. */
  status?: number
  /** The service's own name for the failure, where it has several for one status. */
  reason?: string
  /** Its words for it, where they matter. */
  message?: string
  /** Where it says that the request should go, with a `status` such as 308. */
  location?: string
  /** Its words repeat the request, keys and passwords included. */
  repeatsRequest?: boolean
  /** A field of the query that it overlooks: every page of a list is the first one. */
  overlooks?: string
  /** An answer that goes on for as long as somebody listens. */
  isEndless?: boolean
  /** Milliseconds on the clock until the answer goes out. */
  delay?: number
  /** How many requests it meets; without it all of them. */
  times?: number
}

export interface CalendarRecords {
  /** One without an organiser, or with a foreign one, stands in the calendar of every account. */
  get events(): CalendarEvent[]
  set events(events: EventDraft[])
  fails: Failure[]
}

export interface CalendarEvent extends EventDraft {
  id: string
  status: string
  htmlLink: string
}

export interface EventDraft {
  id?: string
  status?: string
  summary?: string
  description?: string
  location?: string
  start: EventTime
  end: EventTime
  transparency?: string
  eventType?: string
  organizer?: Guest
  attendees?: Guest[]
  conferenceData?: Conference
  hangoutLink?: string
  htmlLink?: string
}

/** A day, whose end is the day after, or a moment. */
export interface EventTime {
  date?: string
  dateTime?: string
  timeZone?: string
}

interface Guest {
  email?: string
  displayName?: string
  /** The account itself. */
  self?: boolean
  responseStatus?: string
}

export interface Conference {
  createRequest: { requestId: string; conferenceSolutionKey: { type: string }; status?: { statusCode: string } }
  entryPoints?: { entryPointType: string; uri: string }[]
}

export type Id = string | number

export interface BookingRecords {
  business: Business[]
  staffs: { id: Id; name: string }[]
  /** Without it everybody works from Monday to Friday, 9 to 18. */
  working_days?: WorkingDay[]
  /** Breaks, whatever the name says. */
  working_times: { day: number; start: string; end: string }[]
  services: BookedService[]
  customers: { id: Id; name?: string; phone: string; email: string }[]
  appointments: BookedAppointment[]
  fails: Failure[]
}

/** A day off has no hours. */
export interface WorkingDay {
  day: Id
  staff_id: Id
  start: string | null
  end: string | null
}

interface Business {
  slug: string
  uid: string
  email: string
  user_id: Id
  /** "2027-9-7": without leading zeros. */
  holidays?: string[] | null
}

export interface BookedService {
  id: Id
  name: string
  duration: number
  duration_type: 'hour' | 'minute'
  /** Where customers are met who need not come; no look-up shows it. */
  meet_link?: string
}

export interface BookedAppointment {
  id: Id
  /** "YYYY-MM-DD" */
  date: string
  /** "HH:MM-HH:MM" */
  time: string
  note?: string
  service_id: Id
  staff_id: Id
  /** Without a customer it is everybody's, without the `uid` of a business it stands in every shop. */
  customer_id?: Id
  business_id?: string
}

export interface BillingRecords {
  customers: BilledCustomer[]
  /** In the order in which they were created. */
  payments: BilledPayment[]
  fails: Failure[]
}

export interface BilledCustomer {
  /** "cus_…" */
  id: string
  name: string
  /** Bare: "12345678909" */
  cpfCnpj: string
  deleted?: boolean
}

/** What is left out is filled in when the service answers. */
export interface BilledPayment {
  /** "pay_…" */
  id: string
  customer: string
  status?: string
  billingType?: string
  value: number
  /** "YYYY-MM-DD" */
  dueDate: string
  invoiceNumber?: string
  invoiceUrl?: string | null
  /** False where the shop has no PIX key: no look-up shows this. */
  pix?: boolean
  deleted?: boolean
}

/** What waits at the maker's service to reach customers. */
export interface SiteRecords {
  get reminders(): SiteMessage[]
  set reminders(messages: SiteMessageDraft[])
  get orders(): SiteMessage[]
  set orders(messages: SiteMessageDraft[])
  get messages(): SiteMessage[]
  set messages(messages: SiteMessageDraft[])
  fails: Failure[]
}

export interface SiteMessage extends SiteMessageDraft {
  id: Id
  /** 1 once the application has reported it as delivered. */
  enviado: unknown
  /** The account that it is meant for. */
  instance: string
}

/** Reminders name the `customer_phone`, all others the `phone`. */
export interface SiteMessageDraft {
  id?: Id
  enviado?: unknown
  instance?: string
  customer_phone?: string
  customer_name?: string
  phone?: string
  message?: string
  arquivo?: unknown
  desativarFluxo?: boolean
}
