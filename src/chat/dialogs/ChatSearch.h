#pragma once

#include "chat/dialogs/TextLength.h"

class InputField;
enum class Strings : std::int32_t;

/// Looks for players or rooms by a name that the player enters.
class ChatSearch : public Component {
 public:
  Handle<InputField> inputField;
  Bindable<bool> SearchEnabled;  ///< the name is long enough, and no answer is awaited
  Bindable<bool> IsSearching;
  Bindable<std::string> ErrorString;
  Bindable<bool> ShowErrorText;

  void Search();

 protected:
  struct Texts {
    Strings tooShort, tooLong, nothingFound;
  };
  explicit ChatSearch(Texts texts) : texts_(texts) {}

  void OnCreate() override;
  void OnEnable() override;

  virtual TextLength Length(const std::string& name) const = 0;
  virtual Packet Request(const std::string& name) const = 0;
  virtual void ClearResults() = 0;
  /// Whether this is what it waits for: others search, too.
  bool IsMeant(const std::optional<std::string>& searched) const;
  void ShowFound(bool found);
  void ShowError(Strings error);

 private:
  void CheckSearchLegality();

  const Texts texts_;
  std::string searched_;
};
