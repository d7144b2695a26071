/** The servers want a name and a phone on every order; these two stand for "no customer". */
export const anonymousCustomer = { name: 'Corvana User', phone: '987638660090145' } as const

/** The number to call the guest by, if there is one: no country has numbers of 15 digits, so those are stand-ins. */
export const phoneOf = ({ phone }: { phone: string | null }): string => (phone && !/^\d{15}$/.test(phone) ? phone : '')
