const KEY = 'enterprise';

/** A page's address that also names the enterprise that its record belongs to: its reader may be in several. */
export const linkInto = (enterpriseId: number, route: string): string =>
  // The platform's people work in every enterprise.
  enterpriseId ? `${route}${route.includes('?') ? '&' : '?'}${KEY}=${enterpriseId}` : route;

/** The enterprise that an address names, and the page's own address. */
export function enterpriseIn(url: string): { enterpriseId?: number; page: string } {
  const { pathname, search, hash, searchParams } = new URL(url, 'http://localhost');
  const enterpriseId = Number(searchParams.get(KEY));
  if (!Number.isSafeInteger(enterpriseId) || enterpriseId <= 0) return { page: pathname + search + hash };
  searchParams.delete(KEY);
  const rest = searchParams.toString();
  return { enterpriseId, page: pathname + (rest && `?${rest}`) + hash };
}
