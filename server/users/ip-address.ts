import { route } from '../engine/http/route.ts';

/** Tells callers the address that they come from, which they can't see themselves. */
export default route('GET', 'api/v1/ipaddress', { anonymous: true, handle: async (_work, { ip }) => ({ ip_address: ip }) });
