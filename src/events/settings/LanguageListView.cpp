#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/widgets/ToggleGroup.h"
#include "texts/LanguageSettingEntryView.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// A language to choose, beside the LanguageSettingEntryView that chooses it.
class LanguageView : public ItemView<Ref<LanguageDefinition>> {};
MEMBERS(LanguageView)

/// The languages that the player can have for one purpose. A ToggleGroup beside it keeps one on.
class LanguageListView : public DynamicListView<LanguageView> {
 public:
  LanguagePurpose purpose{};

 protected:
  void OnEnable() override {
    std::vector<Ref<LanguageDefinition>> languages;
    for (const auto& [id, language] : GameDefinitions::LanguageDefinitions) {
      languages.push_back(language);
    }
    SetItems(languages);
    DynamicListView::OnEnable();
  }
  bool IncludeItem(const Ref<LanguageDefinition>& language) override {
    return purpose == LanguagePurpose::UI ? language->localised : language->chatTranslate;
  }
  void ProcessView(LanguageView& view, int) override {
    view.Object().Get<LanguageSettingEntryView>()->SetupSetting(*view.Item(), purpose,
                                                                Object().Get<ToggleGroup>());
  }
};
MEMBERS(LanguageListView, purpose)

}  // namespace
