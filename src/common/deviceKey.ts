/** The header in which the host tells the app its device's key, and the app shows it. */
export const keyHeader = 'corvana-device-key'

/** A WebSocket takes no header of its own: there the key follows this, as the name of a protocol. */
export const keyProtocol = `${keyHeader}.`
