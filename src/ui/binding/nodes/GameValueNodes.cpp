// Nodes that give what the game's definitions say.
#include <cmath>

#include "assets/BindableAsset.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/BaseSubTypes.h"
#include "enums/CardTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "ui/binding/nodes/MathNodes.h"

namespace {

/// A setting of the server, and whenever that changes it.
template <class T, auto read>
class GlobalSetting : public BinderNode {
  TEMPLATE_MEMBERS(GlobalSetting, settingType, Setting)

 public:
  GlobalSettings settingType{};
  Bindable<T> Setting;

  // The getter is a template argument, so each kind of setting is bound to its own function when
  // the program is built.
  void Refresh() override { Setting = read(settingType); }

 protected:
  void OnEnable() override {
    BinderNode::OnEnable();
    // Definitions can be replaced while the node is enabled; without this, Setting would keep the
    // value read before.
    Listen(GameDefinitions::_onDefinitionsUpdated, &GlobalSetting::Refresh);
  }
};

// Makes a named class for one getter of GameDefinitions, whose result must convert to T. The
// fields are already listed in the template, so MEMBERS gets the name alone.
#define SETTING_NODE(Name, T, read)                                \
  class Name : public GlobalSetting<T, &GameDefinitions::read> {}; \
  MEMBERS(Name)

SETTING_NODE(GlobalSettingBool, bool, GlobalSettingAsBool)
SETTING_NODE(GlobalSettingFloat, float, GlobalSettingAsFloat)
SETTING_NODE(GlobalSettingInt, int, GlobalSettingAsInt)
SETTING_NODE(GlobalSettingString, std::string, GlobalSettingAsString)

class ResourceAmountNode : public BinderNode {
 public:
  BindReference ResourceAmount;
  Bindable<int> Amount;
  Bindable<Resources> ResourceType;
  BindableAsset<Sprite> MainImage;

  void Refresh() override {
    // The member has the same name as the type, hence the leading colons. Without a value the node
    // goes on with 0 gold, so Amount and ResourceType are still written.
    const auto amount = ResourceAmount.Get<::ResourceAmount>().value_or(::ResourceAmount::Gold(0));
    Amount = amount.Amount;
    ResourceType = amount.Type;
    auto definition = GameDefinitions::Resources[amount.Type];
    // The input is tested as well, because the fallback of 0 gold would otherwise show the picture
    // of gold for a missing amount. The definition must be tested before its Images are touched.
    const bool isKnown =
        ResourceAmount && definition && definition->Images.ContainsKey(ImageTypes::Main);
    MainImage.SetCRC(isKnown ? definition->Images[ImageTypes::Main] : CRCUtils::DefaultSprite);
  }
};
MEMBERS(ResourceAmountNode, ResourceAmount, Amount, ResourceType, MainImage)

/// What it costs to release a commander at once who would be free after that time.
class QuickReleaseCost : public BinderNode {
 public:
  BindReference TimeRemaining;
  Bindable<ResourceAmount> Cost;
  Bindable<bool> IsFree;

  void Refresh() override {
    using enum GlobalSettings;
    const double seconds = Read<TimeSpan>(TimeRemaining).TotalSeconds();
    // A setting of 0 or less would make the division below fail or turn the cost negative, so a
    // step lasts at least one second.
    const int step = std::max(1, GameDefinitions::GlobalSettingAsInt(QuickReleaseTimeStepSeconds));
    const Ref<StoreItem> item = GameDefinitions::StoreItems[StoreItems::QuickRelease];
    // A time exactly at the free limit still costs nothing, and neither does any time when the
    // store has no such item.
    const bool costs =
        item && seconds > GameDefinitions::GlobalSettingAsInt(QuickReleaseFreeTimeSeconds);
    // Each step begun is paid in full, and the free seconds aren't taken off. With a step of 60
    // and an item cost of 5, 130 seconds are 2.17 steps, rounded up to 3, which makes 15.
    Cost = costs ? item->Cost * ToInt(std::ceil(seconds / step)) : ResourceAmount::Gold(0);
    // Reads the cost just written, so it must come second. An item with a price of 0 counts as
    // free too.
    IsFree = Cost->Amount == 0;
  }
};
MEMBERS(QuickReleaseCost, TimeRemaining, Cost, IsFree)

class VipBadgeIcon : public BinderNode {
 public:
  BindReference Level;
  // The colons reach the type, which the member of the same name hides.
  BindableAsset<::Sprite> Sprite;

  void Refresh() override {
    const int level = Read<int>(Level);
    // The first badge is for the levels up to 2, and for those beyond the last one.
    const int badge = level <= 2 || level > 10 ? 1 : level - 1;
    // Level 3 gives "vip_lv2", level 10 gives "vip_lv9", and level 11 is back at "vip_lv1".
    Sprite.SetCRC(CRCUtils::GenerateInt("vip_lv" + std::to_string(badge)));
  }
};
MEMBERS(VipBadgeIcon, Level, Sprite)

/// The flag of a language; the globe where it has none.
class LanguageIcon : public BinderNode {
 public:
  BindReference Input;
  BindableAsset<Sprite> Output;

  void Refresh() override {
    auto language = GameDefinitions::LanguageDefinitions[Read<Languages>(Input)];
    // A language without a definition and one without an icon are treated alike; the first test
    // keeps the second from using a null reference.
    const bool hasIcon = language && language->Images.ContainsKey(ImageTypes::Icon);
    Output.SetCRC(hasIcon ? language->Images[ImageTypes::Icon]
                          : CRCUtils::GenerateInt("icon_flag_world"));
  }
};
MEMBERS(LanguageIcon, Input, Output)

class ResearchCategoryToResearchCategoryDefinition : public BinderNode {
 public:
  BindReference Category;
  Bindable<Ref<ResearchCategoryDefinition>> Definition;
  void Refresh() override {
    Definition = GameDefinitions::ResearchCategories[Read<ResearchCategories>(Category)];
  }
};
MEMBERS(ResearchCategoryToResearchCategoryDefinition, Category, Definition)

class IsCardType : public BinderNode {
 public:
  BindReference First;
  Bindable<bool> Output;
  CardTypes typeOfCard = CardTypes::Monster;
  void Refresh() override { Output = Read<CardTypes>(First) == typeOfCard; }
};
MEMBERS(IsCardType, First, Output, typeOfCard)

/// Whether a number is the one that the server gives to a kind of base.
class IntEqualsBaseSubTypeValue : public BinderNode {
 public:
  BindReference SubTypeInt;
  Bindable<bool> Output;
  BaseSubTypes baseSubType = BaseSubTypes::TowerInactive;
  void Refresh() override {
    // The enum is only the key to the table; what is compared with the input is the number stored
    // there.
    Output = GameDefinitions::BaseSubTypeValues[baseSubType] == Read<int>(SubTypeInt);
  }
};
MEMBERS(IntEqualsBaseSubTypeValue, SubTypeInt, Output, baseSubType)

/// The times and levels that map and city go by, for binders.
class GlobalSettingsBinder : public Component {
 public:
  Bindable<TimeSpan> ShowDespawnTimerThreshold, ShowCaptureTimerThreshold,
      ProductionFacilityOversightDuration, WatchTowerTileAttackAlertThreshold,
      WatchTowerArkAttackAlertThreshold;
  Bindable<int> ProductionFacilityOversightMinimumLevel, ProductionFacilityOversightBonus;

 protected:
  // The settings are read once at each enabling, so a later change of them shows after the next
  // one.
  void OnEnable() override {
    // Settings are whole numbers; this turns one given in seconds into a span of time.
    auto seconds = [](GlobalSettings setting) {
      return TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(setting));
    };
    ShowDespawnTimerThreshold = seconds(GlobalSettings::ShowDespawnTimerThresholdSeconds);
    ShowCaptureTimerThreshold = seconds(GlobalSettings::ShowCaptureTimerThresholdSeconds);
    // The level and the bonus are plain numbers and so don't go through `seconds`.
    ProductionFacilityOversightMinimumLevel =
        GameDefinitions::GlobalSettingAsInt(GlobalSettings::ProductionFacilityOversightUnlockLevel);
    ProductionFacilityOversightBonus =
        GameDefinitions::GlobalSettingAsInt(GlobalSettings::ProductionFacilityOversightBonus);
    // This setting is read as seconds too, though its name doesn't say so.
    ProductionFacilityOversightDuration =
        seconds(GlobalSettings::ProductionFacilityOversightDuration);
    // The two alert thresholds come from separate settings: the tile's from the general one, the
    // ark's from its own.
    WatchTowerTileAttackAlertThreshold = seconds(GlobalSettings::AttackAlertThresholdSeconds);
    WatchTowerArkAttackAlertThreshold = seconds(GlobalSettings::ArkAttackAlertThresholdSeconds);
  }
};
MEMBERS(GlobalSettingsBinder, ShowDespawnTimerThreshold, ShowCaptureTimerThreshold,
        ProductionFacilityOversightMinimumLevel, ProductionFacilityOversightBonus,
        ProductionFacilityOversightDuration, WatchTowerTileAttackAlertThreshold,
        WatchTowerArkAttackAlertThreshold)

}  // namespace
