import { expect, test } from 'vitest';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer({ TRUST_PROXY: 'loopback' });

const login = async (ip: string, password: string, user_account = 'ridge.member') => {
  const headers = { 'x-forwarded-for': ip };
  const { status, body } = await server.visitor.ask('POST', 'users?action=Login', { user_account, password }, headers);
  return status === 200 ? 'in' : (body as { code: string }).code;
};

test('wrong passwords lock an account where they come from, and elsewhere only after very many', async () => {
  for (let i = 0; i < 5; i++) expect(await login(`2001:db8::${i + 1}`, 'guess')).toBe('2009');
  expect([await login('2001:db8::9', 'secret'), await login('198.51.100.7', 'secret')]).toEqual(['2034', 'in']);
  expect(await login('2001:db8::9', 'secret', 'ridge.coach')).toBe('in');

  for (let i = 0; i < 100; i++) expect(await login(`203.0.113.${i}`, 'guess')).toBe('2009');
  expect([await login('198.51.100.8', 'secret'), await login('198.51.100.7', 'secret')]).toEqual(['2034', 'in']);
});

test('whoever has signed in at an address gets in there again, whatever others have tried there', async () => {
  const school = '192.0.2.1';
  expect(await login(school, 'secret', 'ridge.athlete')).toBe('in');
  const guesses = Array.from({ length: 300 }, (_, i) => login(school, 'guess', `nobody${i}`));
  expect(new Set(await Promise.all(guesses))).toEqual(new Set(['2009']));
  expect(await login(school, 'secret', 'ridge.fan')).toBe('2034');
  expect(await login(school, 'secret', 'ridge.athlete')).toBe('in');
});
