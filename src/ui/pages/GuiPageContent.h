#pragma once

#include "engine/objects/Component.h"
#include "ui/pages/GuiPageParameters.h"

class GuiPage;
namespace VNPlugin {
class TelemetryParams;
}

/// Base of every script of a page, on the page's own object or below it. It hears when the page is
/// shown, with the parameters that the page was opened with: those may be missing, or another
/// page's.
///
///   void QuestPage::OnShow(const GuiPageParameters& parameters) {
///     const auto* opened = parameters.As<QuestPageParameters>();
///     Show(opened ? opened->Set : set_);  // it comes back with the set that it showed
///   }
class GuiPageContent : public Component {
 public:
  GuiPage& ParentPage() const;

 protected:
  friend class GuiPage;

  /// Like Listen, but it hears only while the page is open: nothing that the page shows need follow
  /// the game while nobody sees it, since OnShow looks at everything anew. For OnEnable. Answers to
  /// what the page has asked for may come while another covers it: those need Listen.
  template <class... Args, class Operation>
  void ListenWhileOpen(Event<Args...>& event, Operation operation) {
    typename Event<Args...>::Listener listener;  // as long as the Listen around it lasts
    if constexpr (std::is_member_function_pointer_v<Operation>) {
      listener = {Life::Endless(), Self(operation), operation};
    } else {
      listener = {kNoOwner, std::move(operation)};
    }
    Listen(event, [this, listener](Args... args) {
      if (isOpen_) listener(std::forward<Args>(args)...);
    });
  }

  virtual void OnShow(const GuiPageParameters&) {}
  /// The page comes back with what it showed: what lay over it was closed, or the player went back
  /// to it. Most only look whether that still holds, which is what OnShow does without parameters.
  virtual void OnReturn(const GuiPageParameters&) { OnShow({}); }
  virtual void OnHide(const GuiPageParameters&) {}
  /// The page was asked for again while it is open.
  virtual void OnReset(const GuiPageParameters&) {}
  /// Adds what the metrics shall tell of the page.
  virtual void GatherPageMetrics(VNPlugin::TelemetryParams&) {}

 private:
  bool isOpen_ = false;  // and has heard so
};
