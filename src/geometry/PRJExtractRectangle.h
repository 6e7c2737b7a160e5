// The face of an opening through which air leaves the model.
#pragma once

#include "geometry/PRJRectangle.h"
#include "geometry/Primitive.h"

class PRJExtractRectangle : public Primitive<PRJExtractRectangle, PRJRectangle, TypeCode::extractRectangle,
                                             &ZYNVisitor::visitPRJExtractRectangle> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Primitive::Primitive;

  bool isDecomposableForGrid() const override { return false; }
};
