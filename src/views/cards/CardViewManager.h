#pragma once

#include "ui/lists/ViewManager.h"

/// Lets card views draw a few at a time.
class CardViewManager : public ViewManager<CardViewManager, ViewQueue::Group::Cards> {};
