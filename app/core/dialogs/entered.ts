/** The event by which a control says that the person has changed it. Bubbles to the form or dialog around it. */
export const ENTERED = 'entered';
