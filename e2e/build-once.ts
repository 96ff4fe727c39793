import { buildIfChanged, clientFolder } from '../scripts/build-client.ts';

/** `npm test` names the release build in `CLIENT_DIR`; a flow that is run by itself gets a quick build. */
export default async function setup(): Promise<void> {
  if (process.env['CLIENT_DIR']) return;
  await buildIfChanged('quick');
  process.env['CLIENT_DIR'] = clientFolder('quick');
}
