#pragma once

#include "engine/frame/FrameLoop.h"
#include "engine/objects/SceneObject.h"
#include "saving/PropertyStore.h"
#include "texts/Language.h"
#include "texts/StringTable.h"

/// The game's texts in English, from the content folder.
inline void LoadTexts() {
  PropertyStore::Load();
  SceneObject& texts = SceneObject::New("texts");
  texts.Add<StringTable>();
  texts.Add<Language>();
  FrameLoop::Step(0.1);
  FrameLoop::Step(0.1);
}
