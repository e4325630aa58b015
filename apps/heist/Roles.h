#pragma once

class Options;

// What a process of this program can be. Each returns the process's status.

// The player at this machine, with a backend and servers of his own. Without a display the game plays by itself.
int RunLocalGame(const Options& inOptions);

// A server and eight players without accounts, each a process of its own. Without a window it ends by itself.
int RunMatchOfEight(const Options& inOptions);

// The server of one lobby and one match.
int RunDedicatedServer(const Options& inOptions);

// The service that keeps accounts, goods, friends and matchmaking.
int RunBackendRole(const Options& inOptions);

// Matches of bots alone, as fast as the machine can, and what came of them.
int RunBotMatches(const Options& inOptions);

// A client, at a window or without.
int RunClient(const Options& inOptions);

// For the build: the hash of everything that travels between the peers.
int PrintNetHash(const Options& inOptions);

// Shows one scene in the window, or saves a picture of it. For those who build scenes.
int ShowScene(const Options& inOptions);
