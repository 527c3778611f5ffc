import { tellLies } from './tellLies';

tellLies(1);
