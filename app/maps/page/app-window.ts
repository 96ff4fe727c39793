import { byId } from './dom.ts';

type AppEvent = 'custom-event' | 'custom-event-kiosk' | 'custom-event12' | 'slideclose';

/** The app reads what is asked of it from storage, when the event arrives. */
export const tellApp = (name: AppEvent): void => void parent.dispatchEvent(new CustomEvent(name));

export const setSpinner = (isShown: boolean): void => void (byId('mapspinnerbackgroundId').hidden = !isShown);

export function showSpinner(): void {
  tellApp('custom-event');
  setSpinner(true);
  setTimeout(() => setSpinner(false), 1000);
}
