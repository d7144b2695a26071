import type { Print } from '../backend/printers/paper'
import type { Fault } from '../backend/printers/virtualPrinter'

/** The back end of the system that `address` opens. */
export const backendOf = (address: string): string => `http://localhost:${Number(new URL(address).port) + 1}`

/** Every slip so far as a text, by the printer's name; an opening of the drawer reads "[drawer]". */
export async function readPaper(address: string): Promise<Record<string, string[]>> {
  return Object.fromEntries((await printers(address)).map(({ name, prints }) => [name, slipsOf(prints)]))
}

export async function setFault(address: string, printerName: string, fault: Fault): Promise<void> {
  const { port } = (await printers(address)).find(({ name }) => name === printerName)!
  await fetch(`${backendOf(address)}/printers/${port}/${fault}`, { method: 'POST' })
}

async function printers(address: string): Promise<{ name: string; port: number; prints: Print[] }[]> {
  return (await fetch(`${backendOf(address)}/printers/paper`)).json()
}

export function slipsOf(prints: readonly Print[]): string[] {
  const texts = prints.map((print) => {
    if (print.kind === 'line') return `${print.runs.map((run) => run.text).join('')}\n`
    if (print.kind === 'qr') return `[${print.content}]\n`
    return print.kind === 'cut' ? '\f' : print.kind === 'drawer' ? '\f[drawer]\f' : ''
  })
  return texts
    .join('')
    .split('\f')
    .filter((slip) => slip.trim())
}
