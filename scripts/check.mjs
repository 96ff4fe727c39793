/*
 * Hands over to the static checks through the shared setup module.
 */
import { continueWith } from './setup.mjs';

continueWith('scripts/checks.ts');
