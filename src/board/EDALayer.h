// One layer of a board. A block with holes, its first child, stands for it.
#pragma once

#include "board/EDAObject.h"

class GOBlockWithHoles;

class EDALayer : public EDAObject<EDALayer, EDALayerRecord, TypeCode::designPowerLayer> {
 public:
  static constexpr uint32_t metallic = 0, dielectric = 1;
  using EDAObject::EDAObject;

  uint32_t kind = metallic;
  ZYNSerial dielectricMaterial;  // null: that of the board
  double value = 0;

  uint32_t getTypeCode() const override { return typeCodeOf(kind); }
  static constexpr uint32_t typeCodeOf(uint32_t kind) {
    return kind == metallic ? TypeCode::designPowerLayer : TypeCode::designLayer;
  }

  GOBlockWithHoles* getLayerBlock() const;  // null without one
  void setDielectricMaterialFrom(const Interface::IProperty* attribute);
  // Hangs it on the layer under that name, null for none. The serial stays.
  void setDielectricMaterial(Interface::IProperty* attribute);

  void getRecord(PartRecord& body) const;  // names what hangs there

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& layer, Place& record, Copy copy) {
    copy(layer.kind, record.kind, dielectric);
    copy(layer.dielectricMaterial, record.dielectricMaterial);
    copy(layer.value, record.value);
  }
};
