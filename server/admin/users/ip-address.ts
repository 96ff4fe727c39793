import { route } from '../../engine/http/route.ts';

/** Returns the caller's IP address. */
export default route('GET', 'api/v1/ipaddress', {
  anonymous: true,
  handle: async (_work, { ip }) => ({ ip_address: ip }),
});
