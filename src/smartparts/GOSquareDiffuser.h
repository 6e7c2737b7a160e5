// A square diffuser: a box that spreads one flow of air over up to four of its sides. Each side is a fixed flow, and
// the air leaves all of them at the same speed.
#pragma once

#include "records/SquareDiffuserRecord.h"
#include "smartparts/PartWithAmbient.h"
#include "smartparts/SmartPart.h"

class GOSquareDiffuser
    : public PartWithAmbient<SmartPart<GOSquareDiffuser, SquareDiffuserRecord, TypeCode::squareDiffuser,
                                       &ZYNVisitor::visitGOSquareDiffuser>> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::ambient, "ambient", Scope::object, ownSettingOnly}};
  using PartWithAmbient::PartWithAmbient;
  explicit GOSquareDiffuser(const SquareDiffuserRecord& record, PRJAmbientP* ambient = nullptr);
  explicit GOSquareDiffuser(const ObjectRecord& object, const SquareDiffuserRecord& record = {},
                            PRJAmbientP* ambient = nullptr);

  uint32_t countPrimitives() override;
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

 protected:
  void makePrimitives() override;
  void writeReferences(SquareDiffuserRecord& record) const override;

 private:
  struct Jet;
  static const Jet jets[4];

  double getOpenArea() const;
};
