import { showLate } from '@/shell/lateScreen';
import { marketPage } from '@/shell/start/firstPresses';

export default showLate(marketPage);
