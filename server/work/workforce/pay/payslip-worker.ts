import { buffer } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';
import PDFDocument from 'pdfkit';
import { AMOUNT_DECIMALS, decimalsOf } from '../../../../domain/records/amounts.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { payslipSections } from '../../../../domain/work/workforce/pay/payslip-lines.ts';
import type { Payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import { answerTasks } from '../../../engine/threads/answer-tasks.ts';
import { payslipWords, type PayslipWord } from './payslip-words.ts';

/** The standard PDF fonts have neither ₹ nor the Indian scripts. */
const FONTS = {
  regular: 'dejavu-fonts-ttf/ttf/DejaVuSans.ttf',
  bold: 'dejavu-fonts-ttf/ttf/DejaVuSans-Bold.ttf',
  'regular-devanagari': '@fontsource/noto-sans-devanagari/files/noto-sans-devanagari-devanagari-400-normal.woff',
  'bold-devanagari': '@fontsource/noto-sans-devanagari/files/noto-sans-devanagari-devanagari-700-normal.woff',
  'regular-telugu': '@fontsource/noto-sans-telugu/files/noto-sans-telugu-telugu-400-normal.woff',
  'bold-telugu': '@fontsource/noto-sans-telugu/files/noto-sans-telugu-telugu-700-normal.woff',
};
/** Joiners belong to the word that they stand in. */
const INDIAN = /([\p{scx=Devanagari}\p{scx=Telugu}\p{Join_C}]+)/u;

const [LEFT, RIGHT, TOP, BOTTOM] = [56, 539, 72, 786];
const WIDTH = RIGHT - LEFT;
const LINE = 19;
const [INK, MUTED, RULE, SHADE] = ['#1c1f24', '#5b626b', '#c9ced4', '#eef1f4'];

interface Style {
  readonly size?: number;
  readonly weight?: 'regular' | 'bold';
  readonly color?: string;
  /** `x` is where the text ends. */
  readonly atEnd?: boolean;
  /** A longer text is set smaller. */
  readonly room?: number;
}

/** Writes one line on a baseline, each script in the font that has it. */
function write(pdf: PDFKit.PDFDocument, text: string, x: number, y: number, style: Style = {}): void {
  const { size = 10, weight = 'regular', color = INK, atEnd, room = WIDTH } = style;
  const fontOf = (run: string) => `${weight}-${/\p{sc=Telugu}/u.test(run) ? 'telugu' : 'devanagari'}`;
  const runs = text.split(INDIAN).map((run, i) => ({ run, font: i % 2 ? fontOf(run) : weight }));
  const widths = runs.map(({ run, font }) => (run ? pdf.font(font, size).widthOfString(run) : 0));
  const natural = widths.reduce((sum, width) => sum + width, 0);
  const scale = Math.min(1, room / natural);
  let start = atEnd ? x - natural * scale : x;
  for (const [i, { run, font }] of runs.entries()) {
    if (run)
      pdf
        .font(font, size * scale)
        .fillColor(color)
        .text(run, start, y, { lineBreak: false, baseline: 'alphabetic' });
    start += widths[i]! * scale;
  }
}

function moneyIn(locale: string, currency = ''): (amount: number) => string {
  const unit = /^[A-Z]{3}$/.test(currency) ? ({ style: 'currency', currency } as const) : {};
  return new Intl.NumberFormat(locale, {
    ...unit,
    useGrouping: 'always',
    minimumFractionDigits: decimalsOf(currency),
    maximumFractionDigits: AMOUNT_DECIMALS,
  }).format;
}

export interface PayslipTask {
  readonly slip: Payslip;
  readonly language: string;
  /** The names of its lookups, by their ids. */
  readonly names: Readonly<Record<number, string>>;
}

function drawPayslip({ slip, language, names }: PayslipTask): Promise<Uint8Array> {
  const nameOf = ({ lookup_id }: LookupRef) => names[Number(lookup_id)] ?? '';
  const { locale, word } = payslipWords(language);
  const { figures } = slip;
  const money = moneyIn(locale, figures.currency_code?.lookup_name);
  const days = new Intl.DateTimeFormat(locale, { dateStyle: 'medium', timeZone: 'UTC' });
  const day = (date?: string) => date && days.format(new Date(date));
  const named = (code?: LookupRef) => code && nameOf(code);
  const pdf = new PDFDocument({ size: 'A4', margin: 0, lang: locale, info: { Title: slip.payslip_name } });
  for (const [name, file] of Object.entries(FONTS)) pdf.registerFont(name, fileURLToPath(import.meta.resolve(file)));

  let y = TOP;
  const advance = (by: number) => {
    y += by;
    if (y <= BOTTOM) return;
    pdf.addPage();
    y = TOP;
  };
  const rule = (below: number) =>
    pdf
      .moveTo(LEFT, y + below)
      .lineTo(RIGHT, y + below)
      .lineWidth(0.5)
      .stroke(RULE);
  const row = (label: string, amount: string, style: Style = {}, inset = 0) => {
    write(pdf, label, LEFT + inset, y, { ...style, room: WIDTH * 0.6 });
    write(pdf, amount, RIGHT - inset, y, { ...style, atEnd: true, room: WIDTH * 0.39 });
  };

  row(slip.enterprise.enterprise_name, word('payslip'), { size: 17, weight: 'bold' });
  advance(LINE);
  row(nameOf(slip.business_entity_name), `${day(slip.start_date)} – ${day(slip.end_date)}`, { color: MUTED });
  rule(14);

  const facts: [PayslipWord, string | undefined][] = [
    ['employee', slip.resource],
    ['number', figures.resource_number],
    ['joined', day(figures.joining_date)],
    ['designation', named(figures.designation)],
    ['department', named(figures.department)],
    ['hours', figures.new_pay_hours.toLocaleString(locale)],
    ['bank', named(figures.bank_name)],
    ['account', figures.bank_account_number],
    ['fund', figures.pf_details?.pf_account_number],
  ];
  for (const [i, [label, value]] of facts.filter(([, known]) => known).entries()) {
    if (i % 3 === 0) advance(36);
    const [x, room] = [LEFT + ((i % 3) * WIDTH) / 3, WIDTH / 3 - 10];
    write(pdf, word(label), x, y, { size: 8, color: MUTED, room });
    write(pdf, value!, x, y + 14, { room });
  }
  advance(16);

  const sections = payslipSections(figures);
  const list = (name: keyof typeof sections) => {
    if (!sections[name].lines.length) return;
    advance(38);
    write(pdf, word(name), LEFT, y, { size: 11, weight: 'bold' });
    rule(7);
    advance(4);
    for (const line of sections[name].lines) {
      advance(LINE);
      row('name' in line ? line.name : word(line.field as PayslipWord), money(line.value));
    }
    rule(8);
    advance(LINE + 4);
    row(word('total'), money(sections[name].total), { weight: 'bold' });
  };
  list('earnings');
  list('deductions');
  advance(44);
  pdf.rect(LEFT, y - 22, WIDTH, 35).fill(SHADE);
  row(word('net'), money(slip.net_pay), { size: 13, weight: 'bold' }, 10);
  advance(10);
  list('contributions');

  pdf.end();
  return buffer(pdf);
}

answerTasks(drawPayslip);
