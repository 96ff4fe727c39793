import type { Level } from '../../../domain/work/appraisals/appraisal-template.ts';

interface SampleElement {
  readonly name: string;
  readonly group: string;
  readonly description: string;
  readonly scale: 'POINTS' | 'GRADES' | 'MET_OR_NOT';
  /** The levels at which it is asked, each with what is written there. */
  readonly asked: { readonly [level in Level]?: string };
}

export interface SampleReview {
  readonly enterprise: number;
  readonly name: string;
  readonly committee: readonly string[];
  readonly elements: readonly SampleElement[];
  /** Each employee, and how many steps are confirmed. */
  readonly people: Readonly<Record<string, number>>;
  readonly skillsName: string;
  readonly department: string;
  readonly skills: readonly (readonly [name: string, group: string, weight: number, evidence: string])[];
}

const overall: SampleElement = {
  name: 'Overall performance',
  group: 'GOALS',
  description: 'The year as a whole, measured against what the position asks for.',
  scale: 'GRADES',
  asked: {
    SUPERVISOR: 'A steady year, with clear progress in the second half.',
    BU_HEAD: 'I agree with the supervisor. Ready for more responsibility.',
    APPRAISAL_COMMITTEE: 'In line with comparable positions.',
  },
};
const goals: SampleElement = {
  name: 'Goals of the year',
  group: 'GOALS',
  description: 'The goals that were agreed at the last review.',
  scale: 'MET_OR_NOT',
  asked: {
    SELF: 'The certificate is done. The handover notes took longer than planned.',
    SUPERVISOR: 'The main goal was reached; the rest moves to next year.',
  },
};

export const SAMPLE_REVIEWS: readonly SampleReview[] = [
  {
    enterprise: 3,
    name: 'Annual review, engineering',
    committee: ['Hanna Keller', 'Helga Winter'],
    elements: [
      goals,
      {
        name: 'Quality of workmanship',
        group: 'QUALITY_OF_WORK',
        description: 'Work passes inspection the first time and is documented.',
        scale: 'POINTS',
        asked: {
          SELF: 'No rework on my jobs since spring.',
          PROJECT_LEADER: 'Careful work, and the client noticed it.',
          SUPERVISOR: 'Inspections passed without remarks.',
        },
      },
      {
        name: 'Safety on site',
        group: 'QUALITY_OF_WORK',
        description: 'Follows the safety rules and speaks up about hazards.',
        scale: 'POINTS',
        asked: { SELF: 'I reported two near misses on the quay.', PROJECT_LEADER: 'Keeps the work area in order.' },
      },
      {
        name: 'Working with others',
        group: 'TEAMWORK',
        description: 'Shares knowledge and helps where it is needed.',
        scale: 'GRADES',
        asked: { SELF: 'I showed the trainee the ropes.', BU_HEAD: 'Well regarded across the teams.' },
      },
      overall,
    ],
    people: {
      'Dev Anand': 0,
      'Emil Torres': 1,
      'Marco Bianchi': 2,
      'Yusuf Demir': 3,
      'Kofi Mensah': 4,
      'Ingrid Solberg': 5,
    },
    skillsName: 'Workshop skills',
    department: 'ENGINEERING',
    skills: [
      ['Hydraulic systems', 'TECHNICAL', 3, 'Finds faults without help.'],
      ['Welding', 'TECHNICAL', 3, 'Certificate renewed this year.'],
      ['Reading circuit diagrams', 'TECHNICAL', 2, 'Sure on the cranes, less so on ships.'],
      ['Maintenance planning software', 'TOOLS', 1, 'Uses it daily.'],
      ['Technical English', 'LANGUAGES', 1, 'Manuals and calls with suppliers.'],
    ],
  },
  {
    enterprise: 1,
    name: 'Staff review',
    committee: ['Rita Vance'],
    elements: [goals, overall],
    people: { 'Clara Bennett': 0, 'Grace Liu': 2 },
    skillsName: 'Skills for the school year',
    department: 'OPERATIONS',
    skills: [
      ['First aid', 'TECHNICAL', 2, 'Refresher course taken in spring.'],
      ['Talking with parents', 'COMMUNICATION', 1, 'Leads the parents’ evenings.'],
    ],
  },
];
