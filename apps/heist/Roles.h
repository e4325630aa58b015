#pragma once

#include <string>
#include <vector>

class Options;

// Roles that a process of this program can have. Each function returns the exit status.

// The game on the player's machine, with its own backend and servers.
int RunLocalGame(const Options& inOptions);
// The same with more options for the client. Doesn't look for unknown ones in inOptions.
int PlayAtWindow(const Options& inOptions, const std::vector<std::string>& inClientOptions);

// Game client.
int RunClient(const Options& inOptions);

// Headless dedicated server for one lobby and one match.
int RunDedicatedServer(const Options& inOptions);

// Backend with accounts, items, friends and matchmaking.
int RunBackendRole(const Options& inOptions);

// Prints the hash of the network protocol, for the build.
int PrintNetHash(const Options& inOptions);
