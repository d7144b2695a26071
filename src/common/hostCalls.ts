// What a window may ask of its device host: one line for each capability.
export interface HostCalls {
  ping: { args: { host: string; timeout: number }; reply: boolean }
}

// What the host tells its windows by itself.
export interface HostEvents {
  appUpdated: { build: string }
}
