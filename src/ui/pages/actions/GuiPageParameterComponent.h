#pragma once

#include "engine/objects/Component.h"
#include "ui/pages/GuiPageParameters.h"

/// Base of what tells the OpenPage on its object which parameters the page gets. Its fields are set
/// by the scene:
///
///   class ResearchPageParameterComponent : public GuiPageParameterComponent {
///    public:
///     ResearchCategories category{};
///     GuiPageParameters PageParameters() const override { return ResearchPageParameters{category};
///     }
///   };
class GuiPageParameterComponent : public Component {
 public:
  virtual GuiPageParameters PageParameters() const = 0;
};
