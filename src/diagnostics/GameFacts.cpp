/*
 * Holds the callbacks through which diagnostics ask about the game without including its code;
 * CrashLog uses those for player and pages.
 */
#include "diagnostics/GameFacts.h"

GameFacts::Asked<std::optional<std::string>> GameFacts::LocalPlayerId;
GameFacts::Asked<int> GameFacts::LocalPlayersGold;
GameFacts::Asked<GuiPageIdentifier> GameFacts::OpenMenuPage, GameFacts::OpenDialogPage;
GameFacts::Asked<std::optional<std::string>> GameFacts::AuthServer, GameFacts::GameServer,
    GameFacts::ChatServer;
GameFacts::Asked<int> GameFacts::MapTiles, GameFacts::MapChunks;
GameFacts::Asked<std::optional<std::string>> GameFacts::MapPools;
