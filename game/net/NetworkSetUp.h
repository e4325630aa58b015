#pragma once

// Where a server listens unless it is told otherwise.
inline constexpr int DEBUG_START_PORT = 27000;

// Hands the network layer everything that the game brings to it. Once a process, before the network starts.
void SetUpNetwork();

// For the end of the process: the others hear that it leaves.
void EndNetwork();
