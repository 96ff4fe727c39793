import { lookups, type Words } from '../../engine/lookups/lookups.ts';

const words: Words = {
  'With the employee': ['कर्मचारी के पास', 'Con el empleado', 'ఉద్యోగి వద్ద ఉంది'],
  'With the project leaders': ['परियोजना प्रमुखों के पास', 'Con los jefes de proyecto', 'ప్రాజెక్ట్ లీడర్‌ల వద్ద ఉంది'],
  'With the supervisor': ['पर्यवेक्षक के पास', 'Con el supervisor', 'సూపర్‌వైజర్ వద్ద ఉంది'],
  'With the department head': ['विभाग प्रमुख के पास', 'Con el jefe de departamento', 'విభాగాధిపతి వద్ద ఉంది'],
  'With the committee': ['समिति के पास', 'Con el comité', 'కమిటీ వద్ద ఉంది'],
  Completed: ['पूर्ण', 'Completada', 'పూర్తయింది'],
  Open: ['खुला', 'Abierta', 'తెరిచి ఉంది'],
  'In progress': ['प्रगति में', 'En curso', 'జరుగుతోంది'],
  Beginner: ['नौसिखिया', 'Principiante', 'ప్రారంభ స్థాయి'],
  Basic: ['बुनियादी', 'Básico', 'ప్రాథమిక స్థాయి'],
  Competent: ['कुशल', 'Competente', 'సమర్థ స్థాయి'],
  Advanced: ['उन्नत', 'Avanzado', 'ఉన్నత స్థాయి'],
  Expert: ['विशेषज्ञ', 'Experto', 'నిపుణ స్థాయి'],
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
