/*
 * Hands over to the measuring script through the shared setup module.
 */
import { continueWith } from './setup.mjs';

continueWith('scripts/measure.ts');
