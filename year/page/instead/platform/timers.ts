/** On the page's own timers, which end with it. */
export * from '../../../../src/platform/__mocks__/timers'
