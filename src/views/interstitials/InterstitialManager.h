#pragma once

#include <set>

#include "core/DictionaryWithDefault.h"
#include "model/ServerStateBase.h"
#include "model/interstitials/Interstitial.h"
#include "ui/pages/GuiPageData.h"

struct InterstitialDefinition;
enum class GuiPageIdentifier : std::int32_t;

/// Shows the server's pop-ups one at a time, each where and when its kind may show, and tells the
/// server what the player did with them. One that was shown does not come back before the next
/// login.
class InterstitialManager : public ServerStateBase<InterstitialManager> {
 public:
  /// The dialog that shows one now; None when it is gone.
  static Global<Event<GuiPageIdentifier>> OnInterstitialChanged;
  /// For all that wait, with every push: whoever wants one to show at once sets the flag.
  static Global<Event<const Ref<Interstitial>&, bool&>> _onInterstitialAdded;

  /// A tutorial lets one pass first that shows, or is about to.
  bool ImportantInterstitialsInQueue() const;

  /// Shows the first of this type now, wherever the player is. False where none waits.
  bool ShowInterstitial(InterstitialTypes type);
  /// None where none waits.
  Ref<Interstitial> GetQueuedInterstitial(InterstitialTypes type) const;
  const Ref<Interstitial>& CurrentInterstitial() const { return current_; }
  /// That shows it; None where none shows.
  GuiPageIdentifier CurrentDialog() const;

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  /// Why pop-ups are being shown: after the last four, one follows the other. Who only comes back
  /// hears of his events alone.
  enum class Reason { None, News, CameBack, CityShown, EnteredCity, EnteredMap };

  void OnPageChanged(GuiPageIdentifier page);
  void OnUpdated();
  void OnLoadFailed(GuiPageIdentifier page);

  void Begin(Reason reason);
  void ShowNext();
  /// In front of whatever is open, also of another pop-up, which stays the present one.
  void ThankOverDialogs();
  void TryAgainLater();
  Task ShowNextLater();
  bool IsReady();
  bool CanShow(const Interstitial& interstitial) const;
  bool ShowsHere(const InterstitialDefinition& definition) const;
  bool IsImportant(const Interstitial& interstitial) const;

  /// False where its page may not open.
  bool Display(const Ref<Interstitial>& interstitial);
  /// One that was closed while it was being loaded is never hidden.
  void ForgetUnshown();
  void OnShown(const Interstitial& interstitial);
  /// Notices when the dialog of the present one is closed.
  void FollowDialogs();
  /// Tells the server what became of the present one, and forgets it.
  void Close();
  void Record(const Interstitial& interstitial, double seconds, bool dismissed, bool mayComeBack);

  Ref<Interstitial> current_;
  GuiPageParameters parameters_;  // of its dialog
  bool wasShown_ = false;         // which another one may cover now
  double shownAt_ = 0;
  bool interacted_ = false, mayComeBack_ = true;

  bool gameEntered_ = false;
  GuiPageIdentifier place_{};  // the city or the map, whichever the player entered last
  Reason reason_ = Reason::None;
  std::set<std::string> closed_, refused_;  // their ids: seen in this session; not let through
  DictionaryWithDefault<InterstitialTypes, int> shown_;
  TaskHandle retry_;
};
