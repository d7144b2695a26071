/**
 * The path under which the device host relays to an address; null for what is no web address. Pages and services name
 * addresses too, and one like "x:../../host" would lead to the host's own calls, with the device's key.
 */
export const servicePathOf = ({ protocol, host, pathname, search }: URL): string | null =>
  /^(http|ws)s?:$/.test(protocol) ? `/service/${protocol.slice(0, -1)}/${host}${pathname}${search}` : null
