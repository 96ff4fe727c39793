const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** What stands between backticks is shown as it is. */
const formatted = (text: string) =>
  escaped(text)
    .split(/`([^`]+)`/)
    .map((part, place) => (place % 2 ? `<code>${part}</code>` : part))
    .join('')
    .replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>');

function table(lines: readonly string[]): string {
  const [head, , ...body] = lines.map((line) => line.split('|').slice(1, -1));
  const row = (cells: readonly string[], tag: string) =>
    `<tr>${cells.map((cell) => `<${tag}>${formatted(cell.trim())}</${tag}>`).join('')}</tr>`;
  return `<table><thead>${row(head!, 'th')}</thead><tbody>${body.map((cells) => row(cells, 'td')).join('')}</tbody></table>`;
}

function block(text: string): string {
  const [, marks, heading] = /^(#+) (.*)$/.exec(text) ?? [];
  if (marks) return `<h${marks.length}>${formatted(heading!)}</h${marks.length}>`;
  if (text.startsWith('|')) return table(text.split('\n'));
  const flowing = (part: string) => formatted(part.replace(/\s+/g, ' ').trim());
  if (!text.startsWith('- ')) return `<p>${flowing(text)}</p>`;
  return `<ul>${text
    .split(/^- /m)
    .slice(1)
    .map((item) => `<li>${flowing(item)}</li>`)
    .join('')}</ul>`;
}

/** The markup of a guide below docs/, without its title: headings, paragraphs, lists, tables and blocks of code. */
export const guideMarkup = (guide: string): string =>
  guide
    .replace(/^# .*\n/, '')
    .split(/^```\w*\n([\s\S]*?)^```$/m)
    .flatMap((part, place) =>
      place % 2
        ? `<pre>${escaped(part)}</pre>`
        : part.split(/\n{2,}/).flatMap((text) => (text.trim() ? block(text.trim()) : [])),
    )
    .join('\n');
