#include "game/fx/AudioMixerController.h"

void AudioMixerController::Initialize()
{
}
