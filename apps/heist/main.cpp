#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

int main()
{
	engine::Log::Information("Nothing to play yet");
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	return 0;
}
