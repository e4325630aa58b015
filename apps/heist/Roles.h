#pragma once

class Options;

// What a process of this program can be. Each returns the process's status.

// Crates fall from a pool, open a door, and a sign greets in two languages: a look at the engine layer at work.
int RunSampleLevel(const Options& inOptions);

// Runs one scene offscreen for a while and saves what its cameras see. For those who build scenes.
int DrawScenePicture(const Options& inOptions);
