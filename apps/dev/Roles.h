#pragma once

class Options;

// Roles that only heist-dev has. Each function returns the exit status.

// The game on one machine. Without a display, a scripted player plays it.
int RunDevelopmentGame(const Options& inOptions);

// Game client that can also run headless, play by itself and record the game.
int RunDevelopmentClient(const Options& inOptions);

// A server and eight scripted clients without accounts, one process each. Ends after the match if it is headless.
int RunMatchOfEight(const Options& inOptions);

// Matches with bots only, by default as fast as the machine can. Prints statistics.
int RunBotMatches(const Options& inOptions);

// Scene viewer: shows one scene in a window, or saves screenshots of it. For level and menu design.
int ShowScene(const Options& inOptions);
