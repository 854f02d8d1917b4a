/*
 * Edits the player's own bio and sends it, showing the new text at once and taking it back on
 * refusal. Text left unfinished is kept in unsaved_ for the next StartEditing.
 */
#include "views/players/EditPlayerBio.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GlobalSettings.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Profile.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(EditPlayerBio, inputField, Player, IsEditingBio, StartEditing, CancelEditing, Submit)

void EditPlayerBio::OnEnable() {
  IsEditingBio = false;
  inputField->greatestLength =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::PlayerBioMaxCharacters);
}

bool EditPlayerBio::CanEdit() const { return *Player && *Player == PlayerState::me; }

void EditPlayerBio::StartEditing() {
  if (!CanEdit()) return;
  const std::string& me = Player->get()->PlayerId;
  // A draft belongs to the account that wrote it; after a change of player it is dropped.
  if (author_ != me) unsaved_ = "";
  author_ = me;
  inputField->text = unsaved_.empty() ? Player->get()->Bio : unsaved_;
  IsEditingBio = true;
  inputField->Select();
}

void EditPlayerBio::OnDisable() {
  // Runs before the flag is cleared, since only an open edit leaves a draft.
  if (IsEditingBio) unsaved_ = inputField->text;
  IsEditingBio = false;
}

void EditPlayerBio::CancelEditing() {
  IsEditingBio = false;
  unsaved_ = "";
  if (*Player) inputField->text = Player->get()->Bio;
}

void EditPlayerBio::Submit() {
  if (!CanEdit()) return;
  const std::string bio = inputField->text;
  unsaved_ = "";
  if (bio != Player->get()->Bio) Send(bio);
  IsEditingBio = false;
}

void EditPlayerBio::Send(const std::string& bio) {
  const Ref<::Player> player = *Player;
  const std::string before = player->Bio;
  // The old bio is kept in the callback because this overwrites it before the server answers.
  player->SetBio(bio);
  const auto answered = [player, before, bio, view = Handle(this),
                         wait = std::make_shared<AnswerSpinner>()](int, int told) {
    const int status = WithResult(told, PlayerState::me && PlayerState::me->Bio == bio);
    if (IsRefused(status)) player->SetBio(before);
    if (view && !view->IsEditingBio) {  // else he writes another one by now
      view->inputField->text = player->Bio;
      // If the answer was lost, the text is kept for another try.
      if (IsLost(status)) view->unsaved_ = bio;
    }
    RefusalMessage::ShowIfRefused(status);
  };
  // Sent without an owner, so the bio is restored on refusal even if the view is gone.
  GameServer4X::Send(Server::RequestChangeBio{.bio = bio}, {kNoOwner, answered});
}
