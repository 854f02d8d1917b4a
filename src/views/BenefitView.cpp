/*
 * Fills a line from a benefit: a resource takes its words and pictures from the definition of its
 * type, anything else brings its own.
 */
#include "views/BenefitView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/LabelTypes.h"
#include "views/resources/ResourceView.h"

MEMBERS(BenefitView, IsResource, BenefitAmount, HasDescription)
MEMBERS(BenefitListView, IncludeResources)

void BenefitView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  // Labels are emptied first, because Show fills none for a resource without a definition.
  BindingUtils::ClearValues(Labels);
  Show(*Item());
  // Must follow Show, which fills the label that is tested here.
  HasDescription = !Labels[LabelTypes::Description]->empty();
}

void BenefitView::Show(const Benefit& benefit) {
  if (!benefit.Resource) {
    IsResource = false;
    PopulateImages(benefit.Images);
    PopulateLabels(benefit.Labels);
    return;
  }
  const Ref<ResourceDefinition> resource = GameDefinitions::Resources[benefit.Resource->Type];
  if (!resource) return;
  IsResource = true;
  BenefitAmount = benefit.Resource->Amount;
  PopulateLabels(resource->Labels);
  PopulateImages(resource->Images);
  // Works on the labels just filled, so it comes after PopulateLabels.
  ResourceView::ProcessLabels(Labels, resource->type);
}
