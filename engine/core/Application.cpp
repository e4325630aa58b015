#include "engine/core/Application.h"

namespace engine
{

Event<bool> Application::OnPaused;
Event<bool> Application::OnFocused;

namespace
{

struct QuitState
{
	bool IsQuitting = false;
	int Status = 0;
};

QuitState g_Quit;

} // namespace

void Application::Quit(int inStatus)
{
	g_Quit = {true, inStatus};
}

bool Application::IsQuitting()
{
	return g_Quit.IsQuitting;
}

int Application::Status()
{
	return g_Quit.Status;
}

void Application::Reset()
{
	g_Quit = {};
}

} // namespace engine
