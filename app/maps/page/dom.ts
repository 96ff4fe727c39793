/*
 * Builds the page's HTML elements and shows its passing notice. The buttons and icons are all made
 * through `element`, which appends strings as text. The notice is one element of the page, hidden
 * again by a single shared timer.
 */
import { iconClassOf } from '../../../domain/facilities/sites/ui-icon.ts';

export const byId = <Found extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as Found;

/** Texts become text nodes, never markup. */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className = '',
  ...children: (Node | string | undefined | false)[]
): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag);
  if (className) made.className = className;
  // Drops undefined, false and empty strings, so a caller can write a condition in place of a
  // child.
  made.append(...children.filter((child): child is Node | string => !!child));
  return made;
}

export function button(className: string, onClick: () => unknown, ...children: (Node | string)[]): HTMLButtonElement {
  // Without this type, a click on a button inside a form would submit the form.
  const made = Object.assign(element('button', className, ...children), { type: 'button' });
  made.addEventListener('click', () => void onClick());
  return made;
}

/** A round button with an icon alone. */
export function iconButton(icon: string, name: string, onClick: () => unknown = () => undefined): HTMLButtonElement {
  const made = button('close', onClick, element('i', `fas fa-${icon}`));
  made.setAttribute('aria-label', name);
  return made;
}

/** The icon of a facility or of its type. */
export const glyph = (iconName: string | undefined): HTMLElement => element('i', iconClassOf(iconName));

/** For the libraries that take only markup. */
export const escaped = (text: string): string => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * Names are parted by exactly one space: an empty string or a double space gives an empty token,
 * on which classList throws.
 */
export const addClasses = (to: Element, names: string): void => to.classList.add(...names.split(' '));
export const removeClasses = (from: Element, names: string): void => from.classList.remove(...names.split(' '));

const NOTICE_MS = 6000;
let noticeTimer: ReturnType<typeof setTimeout> | undefined;

export const hideNotice = (): void => void (byId('notice').hidden = true);

/** An alert that doesn't block the map. */
export function showNotice(text: string): void {
  Object.assign(byId('notice'), { textContent: text, hidden: false });
  // A second notice 4 seconds after the first thus stays its full 6 seconds instead of vanishing
  // after 2.
  clearTimeout(noticeTimer);
  noticeTimer = setTimeout(hideNotice, NOTICE_MS);
}
