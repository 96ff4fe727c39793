/*
 * Builds a text box with a list of suggestions and leaves the searching, the rows and the results
 * to the caller's functions. Typing asks `find` for matches and redraws the list; a click or Enter
 * hands one of them to `picked` and puts its text in the box. The focus stays in the input
 * throughout, while the active row is marked by attributes for screen readers. The offered matches
 * and the active index are shared by all handlers and change together with the rows.
 */
import { button, element } from '../dom.ts';
import { label } from '../storage.ts';

interface SearchBoxOptions<Found> {
  /** Says what is searched. */
  name: string;
  find(text: string): Found[];
  rowOf(found: Found): Node[];
  /** What the box holds after a pick. */
  textOf(found: Found): string;
  picked(found: Found): void;
  cleared(): void;
}

/** A text box with suggestions, for pointer and keyboard. `reset` empties it without telling anyone. */
export function searchBox<Found>(options: SearchBoxOptions<Found>): { box: HTMLElement; reset(): void } {
  const input = Object.assign(element('input'), {
    role: 'combobox',
    placeholder: options.name,
    ariaLabel: options.name,
    ariaAutoComplete: 'list',
    autocomplete: 'off',
    enterKeyHint: 'search',
  });
  input.setAttribute('aria-controls', 'search-tips');
  const tips = Object.assign(element('div', 'tips'), {
    id: 'search-tips',
    role: 'listbox',
    ariaLabel: options.name,
  });
  const nothing = Object.assign(element('p', 'nothing', label('notfound')), { role: 'status' });
  const clear = Object.assign(button('close', empty, element('i', 'fas fa-xmark')), { ariaLabel: label('clear') });
  let [offered, active]: [Found[], number] = [[], 0];

  // Empty text closes the list without a search and without the "not found" line. The clear button
  // goes by what is in the box instead, so it stays when only the list is closed.
  function offer(text: string): void {
    offered = text ? options.find(text) : [];
    tips.replaceChildren(
      ...offered.map((found, i) => {
        const row = Object.assign(element('a', '', ...options.rowOf(found)), { id: `search-tip-${i}`, role: 'option' });
        row.addEventListener('click', () => pick(found));
        return row;
      }),
    );
    tips.hidden = !offered.length;
    nothing.hidden = !text || !!offered.length;
    clear.hidden = !input.value;
    input.ariaExpanded = String(!!offered.length);
    // The first row is active at once, so Enter picks the top match without an arrow key.
    activate(0);
  }

  function activate(index: number): void {
    active = index;
    for (const [i, row] of [...tips.children].entries()) row.ariaSelected = String(i === index);
    // Names the active row by its id, or nothing when the list is empty.
    input.setAttribute('aria-activedescendant', tips.children[index]?.id ?? '');
    tips.children[index]?.scrollIntoView({ block: 'nearest' });
  }

  function fill(text: string): void {
    input.value = text;
    offer('');
  }
  function pick(found: Found): void {
    // A pick on another floor resets the box, so its text comes last.
    options.picked(found);
    fill(options.textOf(found));
    // On touch screens, giving up the focus also puts the on-screen keyboard away.
    if (matchMedia('(pointer: coarse)').matches) input.blur();
  }
  function empty(): void {
    fill('');
    options.cleared();
    input.focus();
  }

  // Deleting the last character counts as pressing the clear button, so `cleared` runs. Spaces
  // alone only close the list.
  input.addEventListener('input', () => (input.value ? offer(input.value.trim()) : empty()));
  input.addEventListener('blur', () => offer(''));
  // Keeps the focus in the box, which would otherwise close the list before the click.
  tips.addEventListener('mousedown', (event) => event.preventDefault());
  input.addEventListener('keydown', (event) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // Adding the length keeps the index from going negative and wraps it at both ends: with three
    // rows, up from row 0 gives (0 - 1 + 3) % 3 = 2.
    if (step && offered.length) activate((active + step + offered.length) % offered.length);
    else if (event.key === 'Enter' && offered.length) pick(offered[active]!);
    else if (event.key === 'Escape') offer('');
    else return;
    // Reached only for keys that were handled, so the arrows don't also move the cursor in the
    // text; other keys keep their usual effect.
    event.preventDefault();
  });
  // Sets the starting state: the list, the message and the clear button are hidden.
  fill('');

  const field = element('div', 'field', element('i', 'fas fa-magnifying-glass'), input, clear);
  return { box: element('div', 'search card', field, tips, nothing), reset: () => fill('') };
}
