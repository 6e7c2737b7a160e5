// An opening through which a given flow of air enters or leaves the model. It makes one primitive, the face of the
// opening, which refers to the attribute that the part keeps for its flow.
#pragma once

#include <array>
#include <optional>

#include "attributes/PRJFixedFlowP.h"
#include "geometry/Primitive.h"
#include "smartparts/PartWithAmbient.h"

class GOFixedFlow : public PartWithAmbient<
                        Primitive<GOFixedFlow, GOGenericObject, TypeCode::fixedFlow, &ZYNVisitor::visitGOFixedFlow>> {
 public:
  enum Problem : uint32_t { noFlow = 1, noLengthX, noLengthY };
  using Record = FixedFlowRecord;
  static constexpr AttachRule attachRules[] = {{0, "coldaisle"},
                                               {0, "hotaisle"},
                                               {0, "coldaislesub"},
                                               {0, "hotaislesub"},
                                               {AttributeType::ambient, "ambient", Scope::object, ownSettingOnly}};
  static constexpr uint32_t fixedMask = thermalAnalysis;

  GOFixedFlow() = default;  // without a flow, and so with a problem, until a record brings one
  // The ambient is the one given, whatever the record names.
  explicit GOFixedFlow(const FixedFlowRecord& record, PRJAmbientP* ambient = nullptr);  // with a name of its own
  explicit GOFixedFlow(const ObjectRecord& object, const FixedFlowRecord& record, PRJAmbientP* ambient = nullptr);
  explicit GOFixedFlow(const ObjectRecord& object) : GOFixedFlow(object, FixedFlowRecord()) {}
  GOFixedFlow(const GOFixedFlow&) = default;
  GOFixedFlow& operator=(const GOFixedFlow&) = default;
  ~GOFixedFlow() override { deletePrimitives(); }  // which refer to the flow

  FixedFlowRecord getRecord() const;
  // Takes the values; serial and name stay. Answers whether the part is valid.
  bool setFromRecord(const FixedFlowRecord& record, PRJAmbientP* ambient = nullptr);

  PRJFixedFlowP* getFlow();  // null until a record has brought one

  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override { return isValid() ? 1 : 0; }
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;
  bool isDecomposableForGrid() const override { return false; }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;

 protected:
  void makePrimitives() override;
  void ambientChanged() override { getFlow(); }

 private:
  std::array<double, 2> lengths_{1, 1};  // metres along its own x and y
  uint32_t lengthUnit_ = 0;
  std::optional<PRJFixedFlowP> flow_;
};
