/*
 * Shows a row of links as a Leaflet control, with one of them painted as selected. The button
 * objects passed in hold the state: setters write into them, and adding the bar to a map builds a
 * fresh link for each and paints it from its fields. Changes made before that are kept and show
 * once the links exist. A click moves the selection, then runs the button's own callback, then the
 * bar's listeners.
 */
import L from 'leaflet';
import { element } from '../dom.ts';

export interface FunctionButton {
  /** An element, the address of an image, or markup. Pass names as elements. */
  content?: HTMLElement | string | false | null;
  /** Shown without content. */
  alt?: string;
  /** Makes it a plain link. */
  href?: string;
  /** Background and text when not selected, and when selected. */
  bgColor?: string;
  fontColor?: string;
  highColor?: string;
  color?: string;
  title?: string;
  imageSize?: number;
  /** The offset into a sprite. */
  bgPos?: [x: number, y: number];
  position?: L.ControlPosition;
  callback?: () => void;
  context?: unknown;
  /** Set by the bar while it is on the map. */
  link?: HTMLAnchorElement;
}

type Options = L.ControlOptions & { label?: string };
/**
 * The arguments of a setter: a value alone is for the first button, an index before it picks
 * another. `setTitle('Map')` changes button 0, `setTitle(2, 'Map')` button 2.
 */
type Change<Field extends keyof FunctionButton> =
  | [value: FunctionButton[Field]]
  | [n: number, value: FunctionButton[Field]];

/**
 * The address has to end in one of these, in lower case, or be an image data URL. A string such as
 * `plan.png?v=2` doesn't match and is put in as markup.
 */
const IMAGE = /\.(png|gif|jpg)$|^data:image\//;

/** A row of buttons of which one is selected. */
export class FunctionButtons extends L.Control {
  selectedButtonIndex: number | null = null;
  readonly #buttons: readonly FunctionButton[];
  readonly #label: string | undefined;
  readonly #listeners: ((event: { idx: number }) => void)[] = [];

  constructor(buttons: readonly FunctionButton[], options?: Options) {
    super(options);
    this.#buttons = buttons;
    this.#label = options?.label;
  }

  /**
   * The name is there for the familiar call only, as clicks are the one event. Listeners run in
   * the order they were added.
   */
  on(_name: 'clicked', listener: (event: { idx: number }) => void): this {
    this.#listeners.push(listener);
    return this;
  }

  override onAdd(): HTMLElement {
    const bar = element('div', 'leaflet-bar function-buttons');
    Object.assign(bar, { role: 'group', ariaLabel: this.#label });
    for (const [idx, button] of this.#buttons.entries()) {
      // The link is written into the caller's object, so two bars must not share one button: the
      // bar added later would take over its link.
      const link = (button.link = bar.appendChild(element('a')));
      L.DomEvent.disableClickPropagation(link);
      // A plain link gets no role and no click handler, so it can't be selected by a click and
      // `#paint` gives it no pressed state.
      if (button.href) link.target = 'funcbtn';
      else {
        link.role = 'button';
        L.DomEvent.on(link, 'click', (event) => this.#clicked(event, idx));
      }
      this.#updateContent(button);
      this.#paint(button, idx === this.selectedButtonIndex);
    }
    return bar;
  }

  /** Shows when the bar is next added to the map. */
  setSelectedButton(index: number): void {
    this.selectedButtonIndex = index >= 0 ? Math.min(index, this.#buttons.length) : null;
  }

  /** As a click does, but nobody is told. */
  highlightButton(index: number): void {
    // With nothing selected, -1 finds no button and `#paint` does nothing. Index 0 is a real
    // selection, hence `??` and not `||`.
    this.#paint(this.#buttons[this.selectedButtonIndex ?? -1], false);
    this.selectedButtonIndex = index;
    this.#paint(this.#buttons[index], true);
  }

  setContent(...change: Change<'content'>): void {
    this.#set('content', change);
  }
  setTitle(...change: Change<'title'>): void {
    this.#set('title', change);
  }
  setBgPos(...change: Change<'bgPos'>): void {
    this.#set('bgPos', change);
  }
  setHref(...change: Change<'href'>): void {
    this.#set('href', change);
  }

  #set<Field extends keyof FunctionButton>(field: Field, change: Change<Field>): void {
    // The number of arguments decides and not their types, so a lone `undefined` still counts as a
    // value and empties the field of button 0.
    const [n, value] = change.length === 2 ? change : [0, change[0]];
    const button = this.#buttons[n];
    if (!button) return;
    button[field] = value;
    this.#updateContent(button);
  }

  #clicked(event: Event, idx: number): void {
    // Keeps the browser from following the `#` address, and the click from going further up the
    // page.
    L.DomEvent.stop(event);
    // The selection moves first, so a callback that reads `selectedButtonIndex` gets the new one.
    this.highlightButton(idx);
    const { callback, context } = this.#buttons[idx]!;
    callback?.call(context);
    for (const listener of this.#listeners) listener({ idx });
  }

  #paint(button: FunctionButton | undefined, isSelected: boolean): void {
    if (!button?.link) return;
    const { link } = button;
    // A colour that isn't given becomes an empty style, which hands the link back to the style
    // sheet.
    link.style.backgroundColor = (isSelected ? button.highColor : button.bgColor) ?? '';
    link.style.color = (isSelected ? button.color : button.fontColor) ?? '';
    link.style.fontWeight = isSelected ? 'bold' : 'normal';
    if (link.role) link.ariaPressed = String(isSelected);
  }

  #updateContent({ link, content, alt, href, title, imageSize = 26, bgPos: [x, y] = [0, 0] }: FunctionButton): void {
    if (!link) return;
    link.href = href ?? '#';
    link.title = title ?? '';
    const isImage = typeof content === 'string' && IMAGE.test(content);
    // Each style is written every time, so a button that changes from an image to text loses its
    // fixed size and picture. The offset is negated to pull the sprite under the button: [3, 4]
    // becomes `-3px -4px`. `JSON.stringify` puts the address in quotes, so a bracket or space in
    // it doesn't end the `url()`.
    Object.assign(link.style, {
      width: isImage ? `${imageSize}px` : '',
      height: isImage ? `${imageSize}px` : '',
      backgroundImage: isImage ? `url(${JSON.stringify(content)})` : '',
      backgroundRepeat: 'no-repeat',
      backgroundPosition: `${-x}px ${-y}px`,
    });
    // An image is only a background, so the link is emptied. Without content or `alt` it gets a
    // no-break space, which still takes up a line.
    if (isImage) link.replaceChildren();
    else if (content && typeof content === 'string') link.innerHTML = content;
    else link.replaceChildren(content || alt || '\u00a0');
  }
}

/** Without options, the first button's `position` places the bar. */
export function functionButtons(buttons: FunctionButton | FunctionButton[], options?: Options): FunctionButtons {
  // Options replace the button's position altogether, even when they name none. Without either,
  // Leaflet's own default corner applies.
  const list = Array.isArray(buttons) ? buttons : [buttons];
  const position = list[0]?.position;
  return new FunctionButtons(list, options ?? (position && { position }));
}
