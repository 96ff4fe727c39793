import { continueWith } from './setup.mjs';

continueWith('scripts/run-tests.ts');
