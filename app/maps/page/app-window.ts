import { byId } from './dom.ts';

type AppEvent = 'custom-event' | 'custom-event-kiosk' | 'custom-event12' | 'slideclose' | 'map-shown';

/** The app reads what is asked of it from storage, when the event arrives. */
export const tellApp = (name: AppEvent): void => void parent.dispatchEvent(new CustomEvent(name));

export const setSpinner = (isShown: boolean): void => void (byId('mapspinnerbackgroundId').hidden = !isShown);

export function showSpinner(): void {
  tellApp('custom-event');
  setSpinner(true);
  setTimeout(() => setSpinner(false), 1000);
}

/** Says so when a reply takes long. The map can be used meanwhile. */
export async function whileBusy<Reply>(reply: Reply | Promise<Reply>): Promise<Reply> {
  const map = byId('mapid');
  map.ariaBusy = 'true';
  try {
    return await reply;
  } finally {
    map.ariaBusy = 'false';
  }
}
