import { tellLies } from './tellLies';

tellLies(0);
