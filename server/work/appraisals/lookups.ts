import { lookups, type Words } from '../../engine/lookups/lookups.ts';

const words: Words = {
  'With the employee': ['कर्मचारी के पास', 'Con el empleado'],
  'With the project leaders': ['परियोजना प्रमुखों के पास', 'Con los jefes de proyecto'],
  'With the supervisor': ['पर्यवेक्षक के पास', 'Con el supervisor'],
  'With the department head': ['विभाग प्रमुख के पास', 'Con el jefe de departamento'],
  'With the committee': ['समिति के पास', 'Con el comité'],
  Completed: ['पूर्ण', 'Completada'],
  Open: ['खुला', 'Abierta'],
  'In progress': ['प्रगति में', 'En curso'],
  Beginner: ['नौसिखिया', 'Principiante'],
  Basic: ['बुनियादी', 'Básico'],
  Competent: ['सक्षम', 'Competente'],
  Advanced: ['उन्नत', 'Avanzado'],
  Expert: ['विशेषज्ञ', 'Experto'],
};

export default lookups('WORK', words, {
  // A key names the last step that is done, its text the one that is due.
  WORK_APPRAISAL_STATUSES: [
    { key: 'ASSIGNED', text: 'With the employee' },
    { key: 'SELF_DONE', text: 'With the project leaders' },
    { key: 'PL_DONE', text: 'With the supervisor' },
    { key: 'SUPERVISOR_DONE', text: 'With the department head' },
    { key: 'DEPARTMENT_HEAD_DONE', text: 'With the committee' },
    { key: 'AC_DONE', text: 'Completed' },
  ],
  WORK_SKILL_STATUSES: ['Open', 'In progress', 'Completed'],
  // The keys are the points.
  WORK_SKILL_RATINGS: ['Beginner', 'Basic', 'Competent', 'Advanced', 'Expert'].map((text, place) => ({
    key: String(place + 1),
    text,
  })),
});
