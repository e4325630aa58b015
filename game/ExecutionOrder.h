#pragma once

// Tells the engine in which order component classes take their turns. Once, before the first scene.
void SetUpExecutionOrder();
