#include "engine/core/Storage.h"
#include "tests/apps/heist/RunHeist.h"
#include "tests/support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <X11/extensions/XTest.h>
#include <X11/keysym.h>
#undef Status // Xlib's name for int

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace
{

std::string ReadFile(const std::filesystem::path& inFile)
{
	std::ostringstream text;
	text << std::ifstream(inFile).rdbuf();
	return text.str();
}

// The game on a virtual display that simulates mouse and keys (XTEST). The diary of heist-dev in its log tells what the
// player sees and hears. Functions that wait for an entry throw if the game ends or logs an error before.
class PlayedGame
{
public:
	PlayedGame()
	{
		constexpr int MAX_SECONDS = 1200; // only ends a game that hangs
		const std::string options = "--diary --player " + m_Folder + " >" + m_Folder + "/terminal";
		// The diary only has sounds if there is a sound device.
		const std::string environment = "ALSOFT_DRIVERS=null DISPLAY=" + m_Screen.Name();
		m_Run =
		    std::async(std::launch::async, RunHeist, options, MAX_SECONDS, environment, ProgramFolder() / "heist-dev");
	}
	// If the game still runs, it ends with its display.
	~PlayedGame() { XCloseDisplay(m_Display); }
	PlayedGame(const PlayedGame&) = delete;
	PlayedGame& operator=(const PlayedGame&) = delete;

	std::string Log() const { return ReadFile(m_Folder + "/log.txt"); }

	void HoldKey(KeySym inKey, bool inIsDown)
	{
		XTestFakeKeyEvent(m_Display, XKeysymToKeycode(m_Display, inKey), inIsDown ? True : False, CurrentTime);
		XFlush(m_Display);
	}
	void Type(std::initializer_list<KeySym> inKeys)
	{
		for (const KeySym key : inKeys)
		{
			HoldKey(key, true);
			HoldKey(key, false);
		}
	}
	void HoldMouse(bool inIsDown)
	{
		XTestFakeButtonEvent(m_Display, 1, inIsDown ? True : False, CurrentTime);
		XFlush(m_Display);
	}
	void Click(int inX, int inY)
	{
		XTestFakeMotionEvent(m_Display, DefaultScreen(m_Display), inX, inY, CurrentTime);
		HoldMouse(true);
		HoldMouse(false);
	}

	// Clicks an element of the screen as soon as it is there, and waits until it has changed or disappeared.
	void Press(const std::string& inElement)
	{
		std::string found;
		WaitUntil(inElement, [&] { return !(found = Find(inElement)).empty(); });
		m_Read = Log().size();
		int x = 0;
		int y = 0;
		std::istringstream(found.substr(inElement.size())) >> x >> y;
		Click(x, y);
		WaitUntil("an effect of " + inElement, [&] { return Find(inElement) != found; });
	}
	// Waits for a new entry that begins like this, and repeats an action every two seconds until then. Returns the log
	// since the last press or wait.
	std::string WaitFor(const std::string& inEntry, const std::function<void()>& inRepeated = {})
	{
		std::string skipped;
		const auto isThere = [&] {
			const std::string log = Log();
			const std::size_t place = log.find(' ' + inEntry, m_Read);
			if (place == std::string::npos)
			{
				return false;
			}
			skipped = log.substr(m_Read, place - m_Read);
			m_Read = place + inEntry.size();
			return true;
		};
		WaitUntil(inEntry, isThere, inRepeated);
		return skipped;
	}

	// Closes the window as the button on its frame does, and returns the exit status.
	int Close()
	{
		XEvent close{};
		int ignored = 0;
		XGetInputFocus(m_Display, &close.xclient.window, &ignored);
		close.xclient.type = ClientMessage;
		close.xclient.message_type = XInternAtom(m_Display, "WM_PROTOCOLS", False);
		close.xclient.format = 32;
		close.xclient.data.l[0] = static_cast<long>(XInternAtom(m_Display, "WM_DELETE_WINDOW", False));
		XSendEvent(m_Display, close.xclient.window, False, NoEventMask, &close);
		XFlush(m_Display);
		return m_Run.get().Status;
	}

	std::string Errors() const
	{
		std::string errors;
		std::istringstream log(Log());
		for (std::string line; std::getline(log, line);)
		{
			// On a very slow machine, voice lines are left out, and the server misses the player's commands.
			const bool isFault = line.find("error: ") != std::string::npos &&
			                     line.find("speech load") == std::string::npos &&
			                     line.find("ResetControl") == std::string::npos;
			errors += isFault ? line + '\n' : "";
		}
		return errors;
	}
	// Returns the command lines of its running processes.
	std::string Processes() const
	{
		std::string found;
		for (const std::filesystem::directory_entry& process : std::filesystem::directory_iterator("/proc"))
		{
			const std::string command = ReadFile(process.path() / "cmdline");
			found += command.find(m_Folder) != std::string::npos ? command + '\n' : "";
		}
		return found;
	}

private:
	// Returns an element that can be pressed now, as the diary describes it: "Accept 298 450 on". Otherwise, it returns
	// an empty string.
	std::string Find(const std::string& inElement) const
	{
		const std::string log = Log();
		const std::size_t entry = log.rfind(" can press", log.rfind('\n'));
		const std::string line = entry != std::string::npos ? log.substr(entry, log.find('\n', entry) - entry) : "";
		std::smatch found;
		return std::regex_search(line, found, std::regex("(press|,) (" + inElement + " [^,]*)")) ? found.str(2) : "";
	}

	void WaitUntil(const std::string& inWhat, const std::function<bool()>& inIsThere,
	               const std::function<void()>& inRepeated = {})
	{
		for (int i = 0; !inIsThere(); ++i)
		{
			if (inRepeated && i % 100 == 0)
			{
				inRepeated();
			}
			const bool hasEnded = m_Run.wait_for(std::chrono::milliseconds(20)) == std::future_status::ready;
			// For example, the server may have disconnected the player.
			if (hasEnded || !Errors().empty())
			{
				throw std::runtime_error((hasEnded ? "The game has ended" : "An error was logged") +
				                         (" before '" + inWhat + "'. ") + Errors() + "\n" + Log());
			}
		}
	}

	const std::string m_Folder = std::filesystem::absolute(engine::Storage::Folder());
	std::future<Outcome> m_Run;
	const VirtualDisplay m_Screen{"640x360x24"}; // small, because it is rendered without a graphics card
	Display* const m_Display = XOpenDisplay(m_Screen.Name().c_str());
	std::size_t m_Read = 0; // characters of the log
};

} // namespace

// End-to-end test of what a new player does in the first minutes, from the terms to the first shots.
TEST(PlayAtWindowTest, NewPlayerGetsIntoAMatchWithMouseAndKeys)
{
	PlayedGame game;
	game.Press("Accept");
	game.Press("Guest");
	game.WaitFor("can press Name Field");
	game.Type({XK_a, XK_n, XK_n, XK_a, XK_Return});
	game.Press("Skip Tutorial");
	game.Press("Continue - Button");
	game.WaitFor("can press Continue - Button", [&] { game.Click(300, 100); }); // meanwhile, the first safe opens
	game.Press("Continue - Button");
	game.Press("OpenSettingsMenu");
	game.WaitFor("shows Settings");
	game.Type({XK_Escape});
	game.Press("Casual Button");
	game.Press("PrelobbyBattle");
	game.Press("Select"); // the character

	game.WaitFor("shows HUD");
	game.HoldKey(XK_w, true);
	game.WaitFor("is walking");
	game.HoldKey(XK_w, false);
	game.HoldMouse(true);
	game.WaitFor("hears Loop"); // of an automatic weapon
	game.HoldMouse(false);
	game.WaitFor("heard Loop");

	game.Type({XK_Escape});
	game.WaitFor("mouse free");
	game.HoldMouse(true);
	game.WaitFor("mouse captured");
	std::string afterwards = game.WaitFor("reads clock");
	afterwards += game.WaitFor("reads clock");
	EXPECT_EQ(afterwards.find("hears Loop"), std::string::npos) << "this click must not fire\n" << afterwards;
	game.HoldMouse(false);

	EXPECT_EQ(game.Close(), 0) << game.Log();
	EXPECT_EQ(game.Errors(), "");
	EXPECT_EQ(game.Processes(), "");
}
