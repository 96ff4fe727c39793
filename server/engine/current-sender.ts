import { AsyncLocalStorage } from 'node:async_hooks';

const current = new AsyncLocalStorage<string>();

/** For whom the server works here. Empty where that is itself. */
export const currentSender = (): string => current.getStore() ?? '';

export const workFor = <T>(sender: string, work: () => T): T => current.run(sender, work);
