export { commentArea } from './commentArea';
export { visitArea } from './visitArea';
