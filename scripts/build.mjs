/*
 * Hands over to the client's build script through the shared setup module.
 */
import { continueWith } from './setup.mjs';

continueWith('scripts/build-client.ts');
