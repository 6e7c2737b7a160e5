/*
 * Keeps two lengths, a unit and an optional flow attribute, and makes one flat rectangle from them
 * on demand. Records, resize and data sets all change the same lengths, which validate judges and
 * both makePrimitives and the bounding box read. The first record creates the flow inside the part
 * and later ones update it in place. Readers get it through getFlow, which first brings its groups
 * and ambient up to date.
 */
#include "smartparts/GOFixedFlow.h"

#include <cmath>

#include "attributes/PRJAmbientP.h"
#include "datasets/FixedFlowDataSet.h"
#include "geometry/PRJFixedFlowPrimRectangle.h"
#include "records/RecordExchange.h"

using zyndata::Change;

GOFixedFlow::GOFixedFlow(const FixedFlowRecord& record, PRJAmbientP* ambient) { setFromRecord(record, ambient); }

GOFixedFlow::GOFixedFlow(const ObjectRecord& object, const FixedFlowRecord& record, PRJAmbientP* ambient)
    : PartWithAmbient(object) {
  setFromRecord(record, ambient);
}

FixedFlowRecord GOFixedFlow::getRecord() const {
  FixedFlowRecord record;
  // The flow writes first, so that the part's own identity, unit, sizes and ambient win.
  if (flow_) flow_->toRecord(record);
  record.identity = getIdentity();
  record.lengthUnit = lengthUnit_;
  record.sizeX = static_cast<float>(lengths_[0]);
  record.sizeY = static_cast<float>(lengths_[1]);
  record.ambient = getAmbientIdentity();
  return record;
}

bool GOFixedFlow::setFromRecord(const FixedFlowRecord& record, PRJAmbientP* ambient) {
  const float sizes[] = {record.sizeX, record.sizeY};
  for (std::size_t i = 0; i < lengths_.size(); ++i) {
    // A length of 0.1 equals a record's 0.1f after the cast and stays as it is; assigning would
    // make it about 0.1000000015.
    if (static_cast<float>(lengths_[i]) != sizes[i]) lengths_[i] = sizes[i];  // or the record is only rounded
  }
  lengthUnit_ = record.lengthUnit;
  flow_ ? flow_->setFromRecord(record) : void(flow_.emplace(record));
  setAttribute(AttributeType::ambient, ambient);
  rebuildLater();
  // Bad values are taken all the same; unlike resize, this rolls nothing back.
  return isValid();
}

std::vector<uint32_t> GOFixedFlow::validate() const {
  std::vector<uint32_t> problems;
  if (!flow_) problems.push_back(noFlow);
  // Negated so that NaN counts as a problem, as 0 does.
  if (!(lengths_[0] > 0)) problems.push_back(noLengthX);
  if (!(lengths_[1] > 0)) problems.push_back(noLengthY);
  return problems;
}

bool GOFixedFlow::resize(const Vector3D& size) {
  const auto before = std::exchange(lengths_, {std::abs(size.x), std::abs(size.y)});
  // A size of (-2, 3, 5) gives 2 by 3, while (0, 3, 5) brings the old lengths back. Without a
  // flow, every size is refused.
  if (!isValid()) return lengths_ = before, false;
  rebuildLater();
  return true;
}

ZYNDoubleBox GOFixedFlow::getLocalBoundingBox() {
  if (!isValid()) return {};
  return {0, lengths_[0], 0, lengths_[1], 0, 0, true, 3};
}

void GOFixedFlow::makePrimitives() {
  auto& face = add<PRJFixedFlowPrimRectangle>("FixedFlowPrimitive");
  face.setRelativeSize({lengths_[0], lengths_[1], 0}, 1);
  // The dereference relies on validate, which reports a missing flow as a problem.
  face.setFixedFlowAttribute(*getFlow());
}

PRJFixedFlowP* GOFixedFlow::getFlow() {
  if (!flow_) return nullptr;
  flow_->takeGroupsOf(*this);
  flow_->setAmbient(getAmbient());
  return &*flow_;
}

void GOFixedFlow::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::FixedFlowDataSet*>(&all)) {
    if (flow_) flow_->exchange(x, *set);
    x(set->constructionLengthUnit, lengthUnit_, Change::parameter);
    x(set->lengthX0, lengths_[0], Change::geometry);
    x(set->lengthY0, lengths_[1], Change::geometry);
    exchangeAmbient(x, set->ambientConditions);
  }
  PartWithAmbient::exchange(x, all);
}

// In the record they are rounded.
void GOFixedFlow::exchangeRecords(RecordExchange& x) {
  x("sizeX", lengths_[0]);
  x("sizeY", lengths_[1]);
}
