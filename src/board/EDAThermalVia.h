// A thermal via of a board design, with the parameters that came with it. What it is plated and filled with hangs on
// the via under the names of these pieces.
#pragma once

#include <array>

#include "board/EDAObject.h"

class EDAThermalVia : public EDAObject<EDAThermalVia, EDAThermalViaRecord, TypeCode::thermalVia> {
 public:
  using EDAObject::EDAObject;

  std::array<double, 4> realParameters{};  // in the base unit
  std::array<uint32_t, 2> codeParameters{};
  bool flagParameter = false;
  ZYNSerial platingMaterial, fillMaterial;  // null: none
  uint32_t parameterUnit = 0;

  // Hangs them there, null for none. The serials stay.
  void setPlatingAndFillMaterials(Interface::IProperty* plating, Interface::IProperty* fill);

  void getRecord(PartRecord& body) const;  // names what hangs there

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

  template <class Object, class Place, class Copy>
  static void eachField(Object& via, Place& record, Copy copy) {
    for (std::size_t i = 0; i < via.realParameters.size(); ++i) copy(via.realParameters[i], record.realParameters[i]);
    for (std::size_t i = 0; i < via.codeParameters.size(); ++i) copy(via.codeParameters[i], record.codeParameters[i]);
    copy(via.flagParameter, record.flagParameter);
    copy(via.platingMaterial, record.platingMaterial);
    copy(via.fillMaterial, record.fillMaterial);
    copy(via.parameterUnit, record.parameterUnit);
  }

 private:
  void exchangeMaterial(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, ZYNSerial& material,
                        AttachFace piece);
};
