import { continueWith } from './setup.mjs';

continueWith('scripts/preview.ts');
