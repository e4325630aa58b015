#pragma once

// Registers the game's types, scenes and global listeners with the network layer. Call it once per process, before the
// network starts.
void SetUpNetwork();

// Disconnects from all peers. Call it at the end of the process.
void EndNetwork();
