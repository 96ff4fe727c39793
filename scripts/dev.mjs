/*
 * Hands over to the development script through the shared setup module.
 */
import { continueWith } from './setup.mjs';

continueWith('scripts/develop.ts');
