#pragma once

// Sets the execution order of the component classes. Call it once, before the first scene.
void SetUpExecutionOrder();
