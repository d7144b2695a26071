import { JITSU_EVENTS, jitsuFailure } from '../analytics'

/** Without print settings a restaurant's slips come as print records, whatever format its printers were set up for. */
export function reportMissingFormat(print: object | null | undefined): void {
  if (!print) jitsuFailure(JITSU_EVENTS.PRINT_FORMAT, new Error('There are no print settings'))
}
