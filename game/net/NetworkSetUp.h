#pragma once

// Hands the network layer everything that the game brings to it. Once a process, before the network starts.
void SetUpNetwork();

// For the end of the process: the others hear that it leaves.
void EndNetwork();
