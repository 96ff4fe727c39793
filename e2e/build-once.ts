import { buildIfChanged } from '../scripts/build-client.ts';

/** The flows try the app as it is built for people; `CLIENT_DIR` names a build that is there already. */
export default async function setup(): Promise<void> {
  if (!process.env['CLIENT_DIR']) await buildIfChanged();
}
