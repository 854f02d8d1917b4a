#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

class AllianceData;
struct HeroInfo;
struct InterstitialsDialogParameters;
enum class InterstitialTypes : std::int32_t;
namespace Server {
struct SubjugationInterstitialData;
struct SubjugationSuccessInterstitialData;
}  // namespace Server

/// Tells the player what became of his hero, or who holds whom now.
class HeroStateDialog : public GuiPageContent {
 public:
  Bindable<InterstitialTypes> Type;
  Bindable<std::string> Message;
  LabelCells Labels;
  ImageCells Images;

  Bindable<bool> IsSubjugationInterstitial;  ///< he or his alliance is held
  Bindable<bool> IsSubjugationSuccess;       ///< he holds somebody himself
  Bindable<std::string> SubjugatorName, VassalName;
  Bindable<bool> HasSubjugator, HasHero;
  Bindable<Ref<::HeroInfo>> HeroInfo;  ///< of the other one
  Bindable<Ref<::AllianceData>> AllianceData;
  Bindable<bool> HasAllianceData;

  // What buttons do.
  void ViewSubjugatorProfile();
  void ViewVassalProfile();
  void ViewAllianceProfile();
  void ShowSubjugationCamp();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Clear();
  void ShowKind(const InterstitialsDialogParameters& news);
  void ShowHero(const Ref<::HeroInfo>& hero);
  void ShowSubjugator(const Server::SubjugationInterstitialData& data);
  void ShowVassal(const Server::SubjugationSuccessInterstitialData& data);

  std::string subjugatorId_, vassalId_;
  bool isSubjugatorPlayer_ = false;  // and no alliance
};
