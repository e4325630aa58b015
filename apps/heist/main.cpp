#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Check.h"
#include "engine/core/Log.h"
#include "engine/frame/Frame.h"
#include "game/ExecutionOrder.h"
#include "game/net/schema/SchemaCatalogue.h"
#include "game/server/host/NetHashLoader.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <iterator>

namespace
{

constexpr const char* USAGE = R"(heist [--speed N] [--player FOLDER] [--width N --height N]
                   plays the game on this machine, with a backend and servers of its own. The account is kept in the
                   folder, and so is the log. The game fills the screen, or a window of that size; F11 leads from
                   one to the other, and the next start is as the player left it. Without a display a new player walks
                   through his first hour by himself, tells what happens, and leaves pictures

heist --headless [--whole] [--speed N] [--player FOLDER]
                   the same walk without pictures, with the log of all processes on standard output and status 0 when
                   all went well. The whole way leads through all maps and into a ranked match. N times as fast, if
                   the machine can: only the waiting between frames gets shorter, so the run is the same

heist --service URL
                   plays the game with the backend there

heist --match [--headless [--film FOLDER | --moments FOLDER]] [--quality Low|Medium|High|Ultra] [--map NAME]
              [--speed N] [--port N] [--seed N]
heist --screenshot FILE [--at SECONDS] [--speed N] [--port N] [--seed N]
                   a match of eight players who walk by themselves, without accounts. A film is a picture every half
                   second of what the first of them sees; of the moments six of them keep a picture each, on displays
                   of three shapes in two languages. The second form saves one picture, well into the first round
                   unless it says when, and ends

heist --server [--port N] [--mode NAME] [--round N] [--map NAME] [--wait SECONDS] [--weapon NAME] [--seed N]
             [--speed N]
                   serves one lobby and one match, then ends. The mode is one of matchmaking's: TEST, MRB, SML,
                   Random and, on maps that have them, CASUAL_RANDOM, EasyQuickMatch, Tutorial, or GMV: four
                   against a horde of twenty; the round is the place in the casual maps' rotation; the wait is how
                   long the lobby waits for players. Everybody carries the weapon, if one is named.
                   Secrets come from the environment: HEIST_TITLE_SECRET_KEY, HEIST_MATCHMAKING_KEY, HEIST_DEVELOPER_HASH (clients of
                   development builds may have it instead of the server's build)

heist --server --service URL [--title NAME] [--address A.B.C.D] [--port N] [--closed FILE] [--speed N]
                   the same for players whom that backend sends. They reach it at the address, 127.0.0.1 if there is
                   none. It needs the backend's HEIST_MATCHMAKING_KEY and HEIST_TITLE_SECRET_KEY, and has the title
                   that the backend gives to this build, if none is named. When the file appears, or another program
                   is installed in this one's place, it ends as soon as nobody plays there

heist --backend [--port N] [--data FOLDER] [--certificate FILE --key FILE] [--ahead SECONDS]
heist --backend --backup FILE [--data FOLDER]
                   keeps the players' accounts and brings them together; prints its port. Without a certificate it
                   serves this machine alone. The keys of its match servers come from the environment:
                   HEIST_MATCHMAKING_KEY, HEIST_TITLE_SECRET_KEY. The second form copies the data, also while it runs

heist --client [--address A.B.C.D] [--port N] [--player FOLDER] [--name NAME] [--headless] [--speed N]
               [--leave SECONDS] [--screenshot FILE [--at SECONDS] | --moments FOLDER | --clips FOLDER [--above]]
               [--diary] [--record FOLDER] [--width N --height N] [--phone] [--language English|Russian] [--metrics]
                   joins that server; each folder is another player. Without a window it walks by itself. It can
                   leave so many seconds after the round has begun, or play to the end and keep a picture of each
                   kind of thing that a match shows, or rows of pictures of others' fights (see tools/clips); as a phone
                   it has buttons for thumbs. The metrics tell how the game runs; the diary logs whatever changes on
                   the screen, in voices, sounds and music. It can write all that it hears to a folder, a file for each
                   kind of sound (see tools/audio-report)

heist --client --service URL [--player FOLDER] [--name NAME] [--headless] [--lesson] [--matches N] [--rematches N] ...
                   the same with an account. Without a window it plays so many matches, one if nothing is said, and
                   tells what it has in the menu. It can take the lesson for new players before, stay for the first
                   match's rematches, or with --stay SECONDS leave each match so early. HEIST_CA_FILE names the
                   certificate of an authority of your own

heist --scene NAME [--screenshot FILE | --views FOLDER] [--at SECONDS] [--width N --height N]
                   [--low | --quality Low|Medium|High|Ultra] [--show ELEMENT,...] [--press PATH,...]
                   [--language Russian] [--account [ITEM]] [--stand "X Y Z [TURN [LIFT]]"]
                   shows a scene of data/scenes; with --screenshot, or without a display, it draws
                   without a window for so many seconds, saves the picture and tells the frames' cost;
                   with --views it saves one picture for each child of the scene's object "Views";
                   it shows the views, or the elements of a screen, of these names, and clicks on those at the paths, as
                   "Tabs/Controls" (tools/menus.txt has more); --account brings a player who has won some matches, for
                   the menus, and has that item. In a map one can begin at any place, looking so many degrees from the
                   north and upward

heist --bot-matches [--map NAME] [--matches N] [--seed N] [--rank N] [--more-police N] [--weapon NAME]
                   [--speed N]
                   lets eight bots play, at that speed or as fast as the machine can; prints a table, and last one line
                   of JSON. With 16 more policemen they are as many as in the horde
)";

// Role of the process, selected by its option.
struct Role
{
	const char* Option;
	int (*Run)(const Options&);
	bool IsConnected = false; // needs program and data of the same build
};

constexpr Role ROLES[] = {
    {"backend", RunBackendRole},      {"server", RunDedicatedServer, true}, {"client", RunClient, true},
    {"match", RunMatchOfEight, true}, {"net-hash", PrintNetHash},           {"scene", ShowScene},
    {"bot-matches", RunBotMatches},
};

constexpr Role WITHOUT_OPTION = {"", RunLocalGame, true};

// Whether program and data are from different builds, as after a copy that could not overwrite the running program. The
// version check would accept such a peer, and every match would break off. Changed maps don't count, so that they can
// be tried before the next build.
bool IsBesideDataOfAnotherBuild()
{
	const std::string build = NetHashLoader::LoadHashFromResource();
	return !build.empty() && !build.starts_with(SchemaCatalogue::Hash());
}

[[noreturn]] void EndWith(const std::string& inText)
{
	std::fprintf(stderr, "%s\n", inText.c_str());
	Terminal::Show(inText);
	std::exit(Terminal::ERROR_SHOWN);
}

} // namespace

void EndWithUsage(const std::string& inProblem)
{
	EndWith(inProblem + ". All options: --help");
}

int main(int inCount, char** inArguments)
{
	const Options options(inCount, inArguments);
	if (options.Has("help"))
	{
		std::fputs(USAGE, stdout);
		return 0;
	}
	for (const int signal : {SIGINT, SIGTERM})
	{
		std::signal(signal, [](int) { engine::Application::Quit(); });
	}
	engine::ReportCrashes();
	LockstepClock::Follow();
	SetUpExecutionOrder();
	const auto named = std::find_if(std::begin(ROLES), std::end(ROLES),
	                                [&](const Role& inRole) { return options.Has(inRole.Option); });
	const Role& role = named != std::end(ROLES) ? *named : WITHOUT_OPTION;
	if (role.IsConnected && IsBesideDataOfAnotherBuild())
	{
		EndWith("The program and its data are of different builds: install both again");
	}
	const int status = role.Run(options);
	// Internal errors make the exit status 1, even if the program has continued.
	return status == 0 && engine::Log::InternalErrorCount() > 0 ? 1 : status;
}
