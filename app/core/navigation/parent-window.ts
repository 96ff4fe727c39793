/** Tells the page that shows the app in a frame, or the app's own window, that something has happened. */
export function tellParentWindow(event: string): void {
  try {
    window.parent.dispatchEvent(new Event(event));
  } catch {
    // A page from elsewhere lets nobody speak to it.
  }
}
