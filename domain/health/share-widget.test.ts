import { expect, it } from 'vitest';
import type { Board } from '../reports/dashboards/board.ts';
import { filledShareMarkup, shareParameters } from './share-widget.ts';

const texts = {
  vantroEnergy: 0,
  heartrate: 71,
  date: '1 May',
  userName: '<b>',
  profileImage: 'a"b',
  enterpriseLog: '',
};

it('fills each placeholder once, as text', () => {
  expect(
    filledShareMarkup('<img src="profileImage">{{userName}} {{heartrate}} {{heartrate}} {{vantroEnergy}}', texts),
  ).toBe('<img src="a&#34;b">&#60;b&#62; 71 {{heartrate}} 0');
  // A value that reads like a placeholder stays as it is.
  expect(filledShareMarkup('{{userName}}{{date}}', { ...texts, userName: '{{date}}' })).toBe('{{date}}1 May');
});

it("names the page's own enterprise, and other parameters as they were placed", () => {
  const widget_params = [
    { parameter_name: 'star', param_value: 'R&B' },
    { parameter_name: 'enterpriseId', param_value: 7 },
  ];
  const board = (widget_name: string) => ({ widgets: [{ widget_name, widget_params }] }) as unknown as Board;
  expect(shareParameters(board('Lumora-share'), 12)).toBe('&star=R%26B&enterpriseId=12');
  expect(shareParameters(board('Lumora-share'))).toBe('&star=R%26B&enterpriseId=7');
  expect(shareParameters(board('Stars'), 12)).toBe('');
});
