import { SaxesParser } from 'saxes';
import { answerTasks } from '../threads/answer-tasks.ts';
import { fileKindOf } from './file-kind.ts';
import { hasTooManyPixels } from './picture-size.ts';

/** Elements, each as often as it is drawn. Long paths and texts count as several. */
const MOST_DRAWN = 100_000;
const CHARACTERS_OF_ONE = 200;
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

function read(drawing: string) {
  const root: Element = { name: '', own: 0, children: [], named: [], calls: [] };
  const open = [root];
  const all: Element[] = [];
  const byId = new Map<string, Element>();
  let styles = '';
  const parser = new SaxesParser({ position: false, xmlns: false as const });
  parser.on('opentag', ({ name: fullName, attributes }) => {
    const name = fullName.split(':').at(-1)!.toLowerCase();
    const { id = '', class: classes = '' } = attributes;
    const calls = [name, `#${id}`, ...classes.split(/\s+/).map((one) => `.${one}`)];
    const element: Element = { name, own: 1, children: [], named: [], calls };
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
    if (!ids.length) continue;
    const ends = selectors!.split(',').map((one) =>
      one
        .trim()
        .split(/[\s>+~;]+/)
        .at(-1)!,
    );
    const calls = new Set(ends.flatMap((end) => /^[.#]?[\w-]+/.exec(end)?.[0] ?? '*'));
    for (const element of all)
      if (calls.has('*') || element.calls.some((call) => calls.has(call))) element.named.push(...ids);
  }
}

/** How much is drawn, with all that is shown several times. Infinite for what shows itself. */
function drawnBy(drawing: string): number {
  const { root, all, byId, styles } = read(drawing);
  applyStyles(styles, all);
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

/** Pictures can stand in a drawing's text, and so can further drawings. */
function drawnByPicture(address: string): number {
  const [start] = PICTURE.exec(address)!;
  const text = decodeURIComponent(address.slice(start.length));
  const data = Buffer.from(text, /;\s*base64\s*,$/i.test(start) ? 'base64' : 'utf8');
  if (/svg/i.test(start)) return drawnBy(data.toString('utf8'));
  const kind = fileKindOf(data);
  return kind && hasTooManyPixels(kind.extension, data) ? Infinity : 1;
}

answerTasks((drawing: string) => drawnBy(drawing) <= MOST_DRAWN);
