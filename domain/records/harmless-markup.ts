/** What remains of markup that people or records bring: text, links, lists, tables, pictures and inline formats. */
export const HARMLESS_MARKUP = {
  ALLOWED_TAGS: [
    'a', 'b', 'blockquote', 'br', 'code', 'div', 'em', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'hr', 'i', 'img', 'li', 'ol',
    'p', 'pre', 's', 'span', 'strong', 'sub', 'sup', 'table', 'tbody', 'td', 'th', 'thead', 'tr', 'u', 'ul',
  ],
  ALLOWED_ATTR: ['alt', 'class', 'colspan', 'href', 'id', 'rel', 'rowspan', 'src', 'style', 'target', 'title'],
  ALLOW_DATA_ATTR: false,
};
