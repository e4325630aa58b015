#pragma once

class Options;

// Roles that a process of this program can have. Each function returns the exit status.

// The game on the player's machine, with its own backend and servers. Without a display, a scripted player plays it.
int RunLocalGame(const Options& inOptions);

// A server and eight scripted clients without accounts, one process each. Ends after the match if it is headless.
int RunMatchOfEight(const Options& inOptions);

// Headless dedicated server for one lobby and one match.
int RunDedicatedServer(const Options& inOptions);

// Backend with accounts, items, friends and matchmaking.
int RunBackendRole(const Options& inOptions);

// Matches with bots only, by default as fast as the machine can. Prints statistics.
int RunBotMatches(const Options& inOptions);

// Game client, with a window or headless.
int RunClient(const Options& inOptions);

// Prints the hash of the network protocol, for the build.
int PrintNetHash(const Options& inOptions);

// Scene viewer: shows one scene in a window, or saves screenshots of it. For level and menu design.
int ShowScene(const Options& inOptions);
