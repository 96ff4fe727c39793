import { badRequest } from './refusal.ts';

/** Of values in each other, the outermost not counted. */
export const DEEPEST = 40;
export const tooDeep = () => badRequest('The record is nested too deeply');

/** Refuses, at any depth, names that would pass for an operator or replace a built-in member such as `toString`. */
export function refuseOddNames(value: unknown, depth = 0): void {
  if (depth > DEEPEST) throw tooDeep();
  if (Array.isArray(value)) return value.forEach((entry) => refuseOddNames(entry, depth + 1));
  if (value === null || typeof value !== 'object') return;
  for (const [name, entry] of Object.entries(value)) {
    const isBuiltIn = name in Object.prototype || name === 'prototype';
    if (isBuiltIn || name.startsWith('$') || name.includes('\0') || !name.isWellFormed())
      throw badRequest(`Not a field: ${name.slice(0, 80)}`);
    refuseOddNames(entry, depth + 1);
  }
}
