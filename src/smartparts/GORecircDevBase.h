// A device that draws air out of a room through its extract openings and blows it back through its supply openings: a
// rack, a cooling unit or a generic one. Users put the openings into it, and its box is theirs. The solver sees one
// recirculation primitive, which asks the device for them, and the point at which a thermostat measures.
//
// A device is an attribute, which it keeps for itself, with a few questions: see `RecircDevice` below. It is shown to
// visitors with its openings, and is not built for that.
#pragma once

#include <deque>

#include "attributes/PRJRecircDevBaseP.h"
#include "geometry/Primitive.h"
#include "smartparts/GORectangle.h"
#include "smartparts/PRJRecircDev.h"

class GOExtractRectangle;
class GOSupplyRectangle;
namespace zyndata {
class DeviceCurveDataSet;
}

class GORecircDevBase : public GOGenericObject {
 public:
  enum Problem : uint32_t { openingWithoutSize = 1 };
  using GOGenericObject::GOGenericObject;
  GORecircDevBase() = default;

  virtual PRJRecircDevBaseP& getRecircAttribute() = 0;
  const PRJRecircDevBaseP& getRecircAttribute() const {
    return const_cast<GORecircDevBase*>(this)->getRecircAttribute();
  }
  float getOperatingPressure() const { return getRecircAttribute().getOperatingPressure(); }
  void setOperatingPressure(float pressure) { getRecircAttribute().setOperatingPressure(pressure); }
  void addFanCurvePoint(CurvePoint point) { getRecircAttribute().addCurvePoint(point); }

  // The openings, in their order. Only the counts leave out those that are deactivated.
  uint32_t countOpeningsOfType(uint32_t type) const;
  uint32_t countSupplyOpenings() const { return countOpeningsOfType(TypeCode::supply); }
  uint32_t countExtractOpenings() const { return countOpeningsOfType(TypeCode::extract); }
  void collectOpenings(std::deque<GORectangle*>& list) const;
  void collectOpeningsOfType(std::deque<GORectangle*>& list, uint32_t type) const;
  GOSupplyRectangle* getFirstSupplyOpening() const;  // null: none
  GOExtractRectangle* getFirstExtractOpening() const;
  void copyOpeningsFrom(const GORecircDevBase& other) { addAll(copiesOf(other.children_)); }
  void buildOpenings();

  // Their faces as they stand now; none of a device that nobody has built.
  void collectOpeningPrimitives(std::deque<PRJRectangle*>& list);
  void collectOpeningPrimitivesOfType(std::deque<PRJRectangle*>& list, uint32_t type);  // of openings of that type
  PRJRecircDev* getRecircPrimitive() const;                                             // null before the first build
  void deactivatePrimitives();
  // Switches off the face of one of the openings. When it was the last one of its kind, all others go with it, and the
  // answer is true.
  bool deactivateOpening(PRJRectangle& face);

  std::vector<uint32_t> validate() const override;
  bool canContainType(uint32_t type) const override { return type == TypeCode::supply || type == TypeCode::extract; }
  bool allowsColdAndHotAisle() const override { return true; }
  bool allowsColdAndHotAisleSub() const override { return true; }
  void accept(ZYNVisitor& visitor) override;
  void deletePrimitives() override;

  ZYNDoubleBox getLocalBoundingBox() override;  // a point at its origin without openings
  ZYNDoubleBox computeGlobalBoundingBox() override { return getGlobalBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }
  using PRJTransfObj::resetInflationBox;
  void resetInflationBox(BoxCache& cache) override;

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void refreshDataSet(zyndata::DataSet& set) override { getRecircAttribute().fillCurveDataSet(set); }

 protected:
  virtual std::unique_ptr<PRJRecircDev> createPrimitive() = 0;
  void makePrimitives() override;

  // The chart finds the device by its serial, and shows how the last solution ran its extracts.
  void ownChart(zyndata::DeviceCurveDataSet& chart);

  void takePlace(const RecirculationRecord& record);
  void writePlace(RecirculationRecord& record) const;

 private:
  template <class Accepts>
  void collectFaces(std::deque<PRJRectangle*>& list, Accepts accepts);

  Vector3D thermostatLocation_;
  uint32_t sensorLengthUnit_ = 0;
};

template <class Self, class Attribute, class RecordType, uint32_t Type, auto Visit, auto Leave>
class RecircDevice : public Primitive<Self, GORecircDevBase, Type, Visit> {
  using Parts = Primitive<Self, GORecircDevBase, Type, Visit>;

 public:
  using Record = RecordType;
  static constexpr uint32_t fixedMask = thermalAnalysis;
  static constexpr AttachRule attachRules[] = {
      {0, "coldaisle"}, {0, "hotaisle"}, {0, "coldaislesub"}, {0, "hotaislesub"}, {0, "cracgroup"}};

  RecircDevice() : RecircDevice(Record()) {}
  explicit RecircDevice(const Record& record) : attribute_(record) { this->takePlace(record); }  // keeps its own name
  template <class... Attached>
  explicit RecircDevice(const ObjectRecord& object, const Record& record = {}, Attached*... attributes)
      : Parts(object), attribute_(record) {
    this->takePlace(record);
    (this->setAttribute(Attached::attributeType, attributes), ...);
  }
  RecircDevice(const RecircDevice&) = default;
  RecircDevice& operator=(const RecircDevice&) = default;
  ~RecircDevice() override { this->deletePrimitives(); }  // which refer to the attribute

  Attribute& getRecircAttribute() override {
    attribute_.takeGroupsOf(*this);  // which can be renamed
    return attribute_;
  }
  const Attribute& getRecircAttribute() const { return const_cast<RecircDevice*>(this)->getRecircAttribute(); }

  Record getRecord() const {
    Record record;
    attribute_.toRecord(record);
    this->writePlace(record);
    return record;
  }
  // Takes the values, and the attributes that the record names; null where it names none. Serial and name stay.
  template <class... Attached>
  bool setFromRecord(const Record& record, Attached*... attributes) {
    attribute_.setFromRecord(record);
    this->takePlace(record);
    this->rebuildLater();
    (this->setAttribute(Attached::attributeType, attributes), ...);
    return this->isValid();
  }

  void accept(ZYNVisitor& visitor) override {
    (visitor.*Visit)(static_cast<Self&>(*this));
    GORecircDevBase::accept(visitor);
    (visitor.*Leave)(static_cast<Self&>(*this));
  }

 protected:
  std::unique_ptr<PRJRecircDev> createPrimitive() override {
    auto primitive = std::make_unique<PRJRecircDev>();
    primitive->setName(Self::primitiveName);
    return primitive;
  }

 private:
  Attribute attribute_;
};
