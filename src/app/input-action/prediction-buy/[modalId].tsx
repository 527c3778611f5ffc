import { showLate } from '@/shell/lateScreen';
import { buyModal } from '@/shell/start/firstPresses';

export default showLate(buyModal);
