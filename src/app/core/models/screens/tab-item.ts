/** One tab of a tab strip; `label` is the translated title. */
export class TabItem {
  constructor(
    public id: string,
    public label: string,
    public selected: boolean,
  ) {}
}
