/** What a chart's frame tells its drawing. */
export interface Surface {
  width: number;
  height: number;
  /** False while nobody can see the chart: it then does no work. */
  isWatched: boolean;
}
