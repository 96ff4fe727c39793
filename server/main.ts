/*
 * Hands over to the engine's serve; if it rejects, startup fails.
 */
import { serve } from './engine/serve.ts';

await serve();
