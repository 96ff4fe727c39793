import type { GatewayForm } from '../../../domain/commerce/payment-order.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { PageReply, POST_AT_ONCE, route } from '../../engine/http/route.ts';
import { newToken } from '../../engine/session/secrets.ts';
import { TOKEN_MS } from './gateway.ts';

const PAGE = 'api/v1/gatewaypage';

const forms = new Map<string, GatewayForm>();

/** The address of a page that posts the form. Whoever has it can open this one payment, for as long as the gateway takes it. */
export function pageThatPosts(form: GatewayForm): string {
  const key = newToken();
  forms.set(key, form);
  setTimeout(() => forms.delete(key), TOKEN_MS).unref();
  return `${PAGE}?key=${key}`;
}

/** What the window shows until the app closes it. */
export const EMPTY_PAGE = '<!doctype html><title>…</title>';

export default route('GET', PAGE, {
  anonymous: true,
  async handle(_work, { query }) {
    const form = forms.get(query['key'] ?? '');
    if (!form) throw notFound('The payment has expired');
    const inputs = Object.entries(form.fields).map(
      ([name, value]) => `<input type="hidden" name="${escapeMarkup(name)}" value="${escapeMarkup(value)}">`,
    );
    return new PageReply(
      `${EMPTY_PAGE}<form method="post" action="${escapeMarkup(form.url)}">${inputs.join('')}</form><script>${POST_AT_ONCE}</script>`,
    );
  },
});
