/** The servers want a name and a phone on every order; these two stand for "no customer". */
export const anonymousCustomer = { name: 'Corvana User', phone: '987638660090145' } as const
