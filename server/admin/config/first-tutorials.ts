import { tutorial } from '../../../domain/admin/config/tutorial.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { DEMO_ENTERPRISES } from '../tenants/demo-enterprises.ts';
import { sampleClip } from '../tenants/sample-media.ts';
import { keepScene } from '../tenants/scenes.ts';

const HANDBOOK = [
  [
    'Your first week',
    '1. Open your profile and add a picture.',
    '2. Join your groups under Community.',
    '3. Say hello in a post.',
  ],
  [
    'Staying informed',
    '1. Register for events and find them in the calendar.',
    '2. The bell shows your notifications.',
    '3. Ask your coordinator in a message.',
  ],
];

/** A PDF document of small pages, each a heading and lines of plain ASCII. */
function handbook(pages: readonly (readonly string[])[]): Buffer {
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, i) => `${4 + 2 * i} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...pages.flatMap(([heading, ...lines], i) => {
      const text = `BT /F 26 Tf 48 230 Td (${heading}) Tj /F 15 Tf 0 -16 Td ${lines.map((line) => `0 -32 Td (${line}) Tj`).join(' ')} ET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 480 300] /Resources << /Font << /F 3 0 R >> >> /Contents ${5 + 2 * i} 0 R >>`,
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
      ];
    }),
  ];
  let body = '%PDF-1.4\n';
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  for (const [i, object] of objects.entries()) {
    table += `${String(body.length).padStart(10, '0')} 00000 n \n`;
    body += `${i + 1} 0 obj\n${object}\nendobj\n`;
  }
  return Buffer.from(
    `${body}${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`,
  );
}

export default seed('tutorials', 22, async ({ work, addAll, enterprise }) => {
  const { video } = await sampleClip('phone');
  for (const demo of DEMO_ENTERPRISES) {
    const keep = (data: Buffer, extension: string) => keepFile(work, tutorial, {}, demo.id, data, extension);
    const samples = [
      [
        'Your first week',
        '2.0',
        'What to do after your first sign-in, step by step.',
        await keep(handbook(HANDBOOK), 'pdf'),
      ],
      ['The app on your phone', '1.1', 'A short look at the app on a phone.', await keep(video, 'webm')],
      ['Finding your way', '1.0', `A map of ${demo.name} for newcomers.`, await keepScene(work, tutorial, demo, 'map')],
    ] as const;
    await addAll(
      tutorial,
      samples.map(([tutorial_name, version, description, { folder, file }]) => ({
        enterprise: enterprise(demo.id),
        tutorial_name,
        version,
        description,
        is_enabled: true,
        tutorial_file_path: folder,
        tutorial_file_name: file,
      })),
    );
  }
});
