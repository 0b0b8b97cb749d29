/** A drug of a shop, as prescriptions and consultation requests choose it. */
export interface ShopDrug {
  /** Its key at the remote-prescription platform. */
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  packageUnit: string
  price: string
  approvalNumber?: string
  /** Its code in the medical-insurance catalogue. */
  ybgjGoodsCode?: string
  /** The hospital's own code. */
  hisDrugCode?: string
}

/** A drug's package leaflet. */
export interface DrugLeaflet {
  ibVersion?: string
  spec?: string
  genericName?: string
  factoryName?: string
  approvalNumber?: string
  /** The leaflet's further headings, in their order. */
  extValues?: { name: string; value: string }[]
}
