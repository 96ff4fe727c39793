import { serve } from '../serve.ts';
import boats from './boats.ts';

// The benchmark has more boats than a published file could list.
await serve(boats.filter(({ provides }) => provides !== 'publication' || !process.env['BOATS_UNPUBLISHED']));
