#pragma once

#include "engine/objects/MemberReference.h"
#include "engine/widgets/Text.h"
#include "enums/Strings.h"

/// Shows a text of the string table on the text widget beside it, in the language of the moment.
class LocalisedUIString : public Component {
 public:
  Property<Strings> identifier{this};
  /// What fills the places {0}, {1} and so on, in their order.
  std::vector<MemberReference> sourceArguments;

  /// For whoever has changed one of the sources.
  void UpdateString();

 protected:
  void OnEnable() override;
  void OnChanged(const void* property) override;

 private:
  std::string Compose() const;
};
