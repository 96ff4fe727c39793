import { SaxesParser } from 'saxes';
import { fileKindOf } from './file-kind.ts';
import { hasTooManyMarks, hasTooManyPixels } from './picture-size.ts';

/** Elements, each as often as it is drawn. Long paths and texts count as several. */
const MOST_DRAWN = 100_000;
const CHARACTERS_OF_ONE = 200;
const DASHES_OF_ONE = 100;
/** A step of a filter goes over all pixels, and some of them over as many around each as these attributes say. */
const FILTER_STEP = 300;
const REACHES = ['radius', 'order', 'numOctaves'];
const STEP_IN_STYLE = /\b(?:blur|drop-shadow)\(/g;
const NUMBER = /-?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?/gi;
/** They show what their address names. Links and animations only point to it. */
const SHOW_OTHERS = new Set(['use', 'pattern', 'feimage', 'image']);
const PICTURE = /^\s*data:[^,]*,/i;

interface Element {
  readonly name: string;
  /** By itself, without children and what it names. */
  own: number;
  readonly children: Element[];
  /** The ids of what it shows, or is filled, masked or marked with. */
  readonly named: string[];
  /** How the selectors of style sheets can call it. */
  readonly calls: readonly string[];
  /** Of its outline, in its own units. */
  readonly length: number;
  drawn?: number;
}

/** Style sheets can write any letter as its number. */
const withoutEscapes = (text: string) =>
  text.replace(/\\([0-9a-f]{1,6})\s?|\\(.)/gi, (_, code: string, letter: string) =>
    code ? String.fromCodePoint(Math.min(parseInt(code, 16), 0xffff)) : letter,
  );

const idsIn = (text: string) =>
  [...withoutEscapes(text).matchAll(/url\(\s*["']?#([^"')]*)/gi)].map(([, id]) => id!.trim());
const idOf = (address: string) => address.trim().replace(/^#/, '');

const numbersIn = (text = '') => (text.match(NUMBER) ?? []).map(Number);
const sumOf = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + Math.abs(number), 0);

/** From each point to the next. Small letters begin with how far to go, capitals with where to. */
function lengthOfPath(path: string): number {
  let length = 0;
  let last = [0, 0];
  for (const [, command, values] of path.matchAll(/([a-df-z])([^a-df-z]*)/gi)) {
    const numbers = numbersIn(values);
    if (command === command!.toLowerCase()) length += sumOf(numbers);
    else
      for (const [i, number] of numbers.entries()) {
        const axis = command === 'V' ? 1 : command === 'H' ? 0 : i % 2;
        length += Math.abs(number - last[axis]!);
        last = last.with(axis, number);
      }
  }
  return length;
}

function lengthOf({ d, points, pathLength, ...others }: Readonly<Record<string, string>>): number {
  if (pathLength) return sumOf(numbersIn(pathLength));
  if (d || points) return lengthOfPath(d ?? `M${points}`);
  return (
    4 * sumOf(['x1', 'x2', 'y1', 'y2', 'width', 'height', 'r', 'rx', 'ry'].flatMap((key) => numbersIn(others[key])))
  );
}

const stepsIn = (style = '') => FILTER_STEP * (style.match(STEP_IN_STYLE)?.length ?? 0);

/** The shortest pattern of dashes. Elements inherit it in many ways, so it counts for all. */
function finestDashes(drawing: string): number {
  const patterns = [...withoutEscapes(drawing).matchAll(/stroke-dasharray\s*[:=]\s*["']?([^"';}]*)/gi)];
  return Math.min(...patterns.map(([, pattern]) => sumOf(numbersIn(pattern))).filter((length) => length > 0));
}

function read(drawing: string) {
  const root: Element = { name: '', own: 0, children: [], named: [], calls: [], length: 0 };
  const open = [root];
  const all: Element[] = [];
  const byId = new Map<string, Element>();
  let styles = '';
  const parser = new SaxesParser({ position: false, xmlns: false as const });
  parser.on('opentag', ({ name: fullName, attributes }) => {
    const name = fullName.split(':').at(-1)!.toLowerCase();
    const { id = '', class: classes = '' } = attributes;
    const calls = [name, `#${id}`, ...classes.split(/\s+/).map((one) => `.${one}`)];
    const element: Element = { name, own: 1, children: [], named: [], calls, length: lengthOf(attributes) };
    if (name.startsWith('fe')) {
      const reach = Math.max(...REACHES.flatMap((key) => numbersIn(attributes[key])), 0);
      element.own += FILTER_STEP * (1 + reach / 10);
    }
    element.own += stepsIn(attributes['style']) + stepsIn(attributes['filter']);
    let characters = 0;
    for (const [key, value] of Object.entries(attributes)) {
      if (!/(^|:)href$/.test(key) || !SHOW_OTHERS.has(name)) {
        characters += value.length;
        element.named.push(...idsIn(value));
      } else if (PICTURE.test(value)) element.own += drawnByPicture(value);
      else element.named.push(idOf(value));
    }
    // An animation can change what its parent shows.
    if (attributes['attributeName']?.endsWith('href'))
      for (const key of ['from', 'to', 'values']) element.named.push(...(attributes[key] ?? '').split(';').map(idOf));
    element.own += characters / CHARACTERS_OF_ONE;
    if (id && !byId.has(id)) byId.set(id, element);
    open.at(-1)!.children.push(element);
    open.push(element);
    all.push(element);
  });
  parser.on('closetag', () => void open.pop());
  const take = (text: string) => {
    const element = open.at(-1)!;
    if (element.name === 'style') styles += text;
    else element.own += text.length / CHARACTERS_OF_ONE;
  };
  parser.on('text', take);
  parser.on('cdata', take);
  parser.on('error', (error) => {
    throw error;
  });
  parser.write(drawing).close();
  return { root, all, byId, styles };
}

/** Adds what style sheets name. A selector counts for all that its last part may mean. */
function applyStyles(styles: string, all: readonly Element[]): void {
  for (const [, selectors, rule] of withoutEscapes(styles)
    .replace(/\/\*.*?\*\//gs, '')
    .matchAll(/([^{}]*)\{([^{}]*)\}/g)) {
    const ids = idsIn(rule!);
    const steps = stepsIn(rule);
    if (!ids.length && !steps) continue;
    const ends = selectors!.split(',').map((one) =>
      one
        .trim()
        .split(/[\s>+~;]+/)
        .at(-1)!,
    );
    const calls = new Set(ends.flatMap((end) => /^[.#]?[\w-]+/.exec(end)?.[0] ?? '*'));
    for (const element of all)
      if (calls.has('*') || element.calls.some((call) => calls.has(call))) {
        element.named.push(...ids);
        element.own += steps;
      }
  }
}

/** How much is drawn, with all that is shown several times. Infinite for what shows itself. */
function drawnBy(drawing: string): number {
  const { root, all, byId, styles } = read(drawing);
  applyStyles(styles, all);
  const dashes = finestDashes(drawing);
  for (const element of all) element.own += element.length / dashes / DASHES_OF_ONE;
  const drawn = (element: Element): number => {
    if (element.drawn !== undefined) return element.drawn;
    element.drawn = Infinity;
    let sum = element.own;
    for (const child of element.children) sum += drawn(child);
    for (const id of element.named) {
      const shown = byId.get(id);
      // A gradient costs no more than a colour.
      if (shown && !shown.name.endsWith('gradient')) sum += drawn(shown);
    }
    return (element.drawn = sum);
  };
  return drawn(root);
}

/** What a picture in an address takes, be it a drawing or not. */
function drawnByPicture(address: string): number {
  const [start] = PICTURE.exec(address)!;
  // Browsers take a stray "%", such as that of a width, as it stands.
  const text = decodeURIComponent(address.slice(start.length).replace(/%(?![0-9a-f]{2})/gi, '%25'));
  const data = Buffer.from(text, /;\s*base64\s*,$/i.test(start) ? 'base64' : 'utf8');
  if (/svg/i.test(start)) return drawnBy(data.toString('utf8'));
  const kind = fileKindOf(data);
  return kind && hasTooManyPixels(kind.extension, data) ? Infinity : 1;
}

/** Whether the devices of all who see it would be busy with it for long. Throws for what is no whole drawing. */
export const isTooMuchToDraw = (drawing: Buffer): boolean =>
  hasTooManyMarks(drawing) || drawnBy(drawing.toString('utf8')) > MOST_DRAWN;

/** The same for the pictures in an attribute of markup, such as its style. Browsers draw broken ones up to the fault. */
export function showsTooMuch(attribute: string): boolean {
  const text = withoutEscapes(attribute);
  let drawn = 0;
  for (const { index } of text.matchAll(/data:/gi)) {
    const before = text.slice(0, index).trimEnd().at(-1);
    const end = before === '(' ? ')' : before;
    const address = text.slice(index);
    const length = end === undefined ? -1 : address.indexOf(end);
    try {
      if (PICTURE.test(address)) drawn += drawnByPicture(length < 0 ? address : address.slice(0, length));
    } catch {
      return true;
    }
  }
  return drawn > MOST_DRAWN;
}
