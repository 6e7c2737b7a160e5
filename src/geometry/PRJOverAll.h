// The domain: the box inside which a model is solved. Its faces are boundaries, as those of a cut-out, and one fluid
// fills it. The project keeps one domain for each analysis, and makes them.
#pragma once

#include "geometry/PRJCutOut.h"

class PRJFluidP;
namespace zyndata {
class AttachmentProperty;
}

class PRJOverAll : public Primitive<PRJOverAll, PRJCutOut, TypeCode::overallDomain, &ZYNVisitor::visitPRJOverAll> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::fluid, "fluid"}};
  static uint32_t startMask() { return currentProductMode().analysis; }

  explicit PRJOverAll(uint32_t analysisMask = 0);  // 0: that of the running product
  explicit PRJOverAll(const ObjectRecord& record) : Primitive(record) { noteAnalysis(); }
  explicit PRJOverAll(const EntityRecord& record) : Primitive(record) { noteAnalysis(); }
  PRJOverAll(const EntityRecord& record, const Vector3D& position, const Vector3D& size)
      : Primitive(record, position, size) {
    noteAnalysis();
  }
  explicit PRJOverAll(const OverAllRecord& record) : PRJOverAll(record.identity) { setFromRecord(record); }
  PRJOverAll(const PRJOverAll&) = default;
  PRJOverAll& operator=(const PRJOverAll& other);  // keeps its own settings

  bool setFromRecord(const OverAllRecord& record);

  DomainSettings settings;

  template <class A = PRJFluidP>
  A* getFluid() const {
    return getAttributeAs<A>(AttributeType::fluid);
  }
  void fillFluidAttachment(zyndata::AttachmentProperty& setting) const;

  void accept(ZYNVisitor& visitor) override;
  bool canResizeInDirection(int) const override { return false; }
  // The fluid is that of the whole, and stands on no face. The sheet does not offer it.
  Interface::IProperty* getAttributeOnGlobalFace(uint32_t type, int face) const override;
  bool offersAttribute(uint32_t type, int face) const override;
  std::ostream& print(std::ostream& stream) const override;
  void exchangeRecords(RecordExchange& x) override;
  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;

 private:
  void noteAnalysis() { settings.analysisMask = getAvailabilityMask(); }
};
