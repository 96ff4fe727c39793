/** The published file `heatmap/heatmap.json`. `lang` is the longitude; 1 is the top of the colour scale. */
export interface HeatMapData {
  facilities: { lat: number; lang: number; heatvalue: number }[];
}
