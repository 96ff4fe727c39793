import { serve } from '../serve.ts';
import boats from './boats.ts';

await serve(boats);
