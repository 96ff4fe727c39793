/** By its code, the browser says that an input method has taken the key. */
const TAKEN = 229;

/**
 * Keys that choose a word of an input method, or of a keyboard that offers words, are not meant for the app: Enter would
 * send the half-written message. Safari says so by the key's code alone. The map's page has keys of its own.
 */
export function ignoreComposedKeys(signal?: AbortSignal): void {
  const ignore = (event: KeyboardEvent) => {
    // Phones report each letter with that code.
    const isCommand = /^(Enter|Tab|Escape|Arrow)/.test(event.key);
    if (isCommand && (event.isComposing || event.keyCode === TAKEN)) event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', ignore, { capture: true, signal });
}
