/** Dispatches an event on the embedding window, or on the app's own when it isn't framed. */
export function tellParentWindow(event: string): void {
  try {
    window.parent.dispatchEvent(new Event(event));
  } catch {
    // A cross-origin parent does not allow access.
  }
}
