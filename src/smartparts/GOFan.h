// A fan, round or rectangular. It is a handful of lengths and the attribute that it keeps for its air and its power. In
// the model it stands as the face that moves the air and the heat that it gives off; a deep one has a hub, a cowl
// around it and a resistance, too.
//
// A fan lies in its own x-y plane, with its corner at its origin, and blows along z. A rectangular one can be turned
// out of that plane (`getRotation`).
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "attributes/PRJFanP.h"
#include "geometry/Primitive.h"
#include "smartparts/GOGenericObject.h"

class PRJResistanceP;

class GOFan : public Primitive<GOFan, GOGenericObject, TypeCode::fan, &ZYNVisitor::visitGOFan> {
 public:
  enum Model : uint32_t {
    simple2D,
    hub2D,
    deep4Facets,
    deep8Facets,
    deep12Facets,
    deep8FacetsSquareHub,
    deep12FacetsSquareHub
  };
  enum Problem : uint32_t {
    noAttribute = 1,
    noLengthX,
    noLengthY,
    negativeHub,
    noOuterDiameter,
    hubNotSmaller,  // none for simple2D, which has no hub
    noDepth,
    squareHubTooLarge,
    wrongSpreadAngle,
    noDeratingFactor,
    negativePower
  };
  using Record = FanRecord;
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::resistance, "resistance"},
                                               {AttributeType::radiation, "radiation", Scope::face}};

  GOFan() = default;  // without the attribute, and so with a problem, until a record brings one
  // Transient and materials are those given, whatever the record names; null: none.
  explicit GOFan(const FanRecord& record, PRJTransientP* transient = nullptr, Interface::IProperty* base = nullptr,
                 Interface::IProperty* hub = nullptr);  // with a serial and a name of its own
  explicit GOFan(const ObjectRecord& object, const FanRecord& record, PRJTransientP* transient = nullptr,
                 Interface::IProperty* base = nullptr, Interface::IProperty* hub = nullptr);
  GOFan(const GOFan& other);
  GOFan& operator=(const GOFan& other);
  ~GOFan() override;

  FanRecord getRecord() const;
  // Takes the values; serial and name stay. Answers whether the fan is valid.
  bool setFromRecord(const FanRecord& record, PRJTransientP* transient = nullptr, Interface::IProperty* base = nullptr,
                     Interface::IProperty* hub = nullptr);

  // Null until a record has brought one.
  PRJFanP* getFanAttribute() { return air_ ? &*air_ : nullptr; }
  const PRJFanP* getFanAttribute() const { return air_ ? &*air_ : nullptr; }
  void setTransient(PRJTransientP* transient);
  void clearTransient() { setTransient(nullptr); }
  void addCurvePoint(CurvePoint point) { addCurvePoints({&point, 1}); }
  void addCurvePoints(std::span<const CurvePoint> points) {
    if (air_) air_->addCurvePoints(points);
  }
  void clearCurve() {
    if (air_) air_->clearCurve();
  }

  // The base is the cowl. The sheet shows one material for both.
  Interface::IProperty* getBaseMaterial() const { return findMaterial("base"); }
  Interface::IProperty* getHubMaterial() const { return findMaterial("hub"); }
  template <class A = PRJResistanceP>
  A* getResistance() const {
    return getAttributeAs<A>(AttributeType::resistance);
  }
  bool hasResistance() const { return getAttribute(AttributeType::resistance) != nullptr; }
  void setResistance(Interface::IProperty* resistance) { setAttribute(AttributeType::resistance, resistance); }
  void clearResistance() { setResistance(nullptr); }

  bool isRectangular() const { return air_ && air_->isRectangular(); }
  bool isTurned() const;  // out of its plane
  bool isPlanarFan() const { return isRectangular() || shape_.model == simple2D; }
  bool hasSlopedCowl() const { return !isRectangular() && shape_.model >= deep8Facets; }

  // A square hub has the area of the round one, and has to fit into the outer circle.
  static bool squareHubFits(double hub, double outer);
  bool squareHubFits() const { return squareHubFits(shape_.hub, shape_.outer); }
  bool hubFitsOuter(double hub, double outer) const;  // by the model; always, in a rectangular fan

  // At the speed at which it runs. False, and `power` stays, while it is switched off or has failed.
  bool getRunningPower(float& power) const;
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;

  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;  // always to the whole fan
  bool detachAttribute(uint32_t type, int face = 0) override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override;
  int getAttributeOrigin(uint32_t type, int face = 0) const override;

  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override;  // of a deep fan with those of its cowl and its hub, about

  bool resize(const Vector3D& size) override;
  void adjustGlobalSize(const Vector3D& size, int mode) override;  // and makes the hub fit to it
  bool takeGlobalSize(const Vector3D& size, int mode) override;

  // In its own frame it is never turned. The global boxes are those of the turned fan.
  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override;
  ZYNDoubleBox computeGlobalExtentBox() override { return computeGlobalBoundingBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }
  bool isDecomposableForGrid() const override { return false; }
  void fillObjectRecord(ObjectRecord& record, bool global) override;

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override {
    if (air_) air_->exchangeCurve(x);
  }
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void refreshDataSet(zyndata::DataSet& set) override;

 protected:
  void makePrimitives() override;
  bool showsFaces() const override { return false; }
  // Cowl and hub get their own.
  bool handsDown(uint32_t type) const override {
    return type != AttributeType::material && type != AttributeType::thermal;
  }

 private:
  struct Shape {
    uint32_t model = simple2D;
    double hub = 1, outer = 2;  // diameters in metres; of a rectangular fan its lengths along x and y
    double depth = 1;
    uint32_t lengthUnit = 0;
    bool isAtFront = false;  // the face of a deep fan, which then lies at its high end
  };

  bool isDeep() const { return !isRectangular() && shape_.model >= deep4Facets; }
  bool hasSquareHub() const { return !isRectangular() && shape_.model >= deep8FacetsSquareHub; }
  bool isRunning() const { return air_ && air_->isPowerOn() && !air_->hasFailed(); }
  void takeShape(const FanRecord& record);
  void exchangeShape(zyndata::Exchange& x, zyndata::FanDataSet& set);
  void exchangeDiameters(zyndata::Exchange& x, zyndata::FanDataSet& set);
  Interface::IProperty* findMaterial(AttachFace piece) const;
  void setMaterial(AttachFace piece, Interface::IProperty* material);

  void makeFlatHub();
  void makeBody(double power);

  Shape shape_;
  std::optional<PRJFanP> air_;
};
