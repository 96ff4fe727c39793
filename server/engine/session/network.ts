import { isIPv6 } from 'node:net';

/** Whom an IP address stands for: with IPv6 each connection has a whole network (/64) of them. */
export function networkOf(ip: string): string {
  const mapped = /^::ffff:(\d+\.\d+\.\d+\.\d+)$/i.exec(ip)?.[1];
  if (mapped || !isIPv6(ip)) return mapped ?? ip;
  const [start = '', end] = ip.toLowerCase().split('::');
  const groups = start.split(':').filter(Boolean);
  const left = end === undefined ? 0 : 8 - groups.length - end.split(':').filter(Boolean).length;
  const all = [...groups, ...Array.from({ length: left }, () => '0'), ...(end ?? '').split(':').filter(Boolean)];
  return `${all
    .slice(0, 4)
    .map((group) => group.replace(/^0+(?=.)/, ''))
    .join(':')}::/64`;
}
