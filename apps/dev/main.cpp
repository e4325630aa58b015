#include "apps/dev/Roles.h"
#include "apps/heist/Program.h"
#include "apps/heist/Roles.h"

namespace
{

constexpr const char* USAGE = R"(heist-dev [--speed N] [--player FOLDER] [--width N --height N] [--diary]
                   Plays the game on this machine, with its own backend and servers. The folder holds the account and
                   the log. Without a size, the game starts in full screen or as it was left; F11 switches between full
                   screen and window. Without a display, a script plays the first hour of a new player, prints what
                   happens and saves screenshots

heist-dev --headless [--whole] [--speed N] [--player FOLDER] [--flashes FOLDER]
                   End-to-end test: runs the same script without screenshots. All processes log to the standard output,
                   and the exit status is 0 if all went well. --whole plays all maps and a ranked match. --speed is a
                   factor of real time and does not affect the result. --flashes renders every frame, and logs and saves
                   moments in which the picture flashes more than three times a second

heist-dev --service URL
                   Plays the game with the backend at this address

heist-dev --match [--headless [--film FOLDER | --flashes FOLDER | --moments FOLDER]]
                  [--quality Low|Medium|High|Ultra] [--map NAME] [--speed N] [--port N] [--seed N]
heist-dev --screenshot FILE [--at SECONDS] [--speed N] [--port N] [--seed N]
                   Starts a match of eight clients without accounts. Scripts play them, except for the first one if it
                   has a window. --film saves a time lapse of the first client, with two screenshots per second.
                   --flashes looks for flashes, as above. --moments saves a screenshot of each screen and event, on
                   displays of three aspect ratios in two languages. The second form saves one screenshot, by default
                   30 s into the first round, and exits

heist-dev --server [--port N] [--mode NAME] [--round N] [--map NAME] [--wait SECONDS] [--weapon NAME] [--seed N]
                 [--speed N]
                   Dedicated server for one lobby and one match. Options:
                   --mode    matchmaking mode: TEST (HarborBank), MRB (MeridianBank), SML (StripMall), Random (any of
                             them), GMV (GemVault, four players against a horde of twenty) and, on maps that have
                             them, CASUAL_RANDOM, EasyQuickMatch or Tutorial
                   --round   position in the map rotation of quick matches
                   --wait    how long the lobby waits for players
                   --weapon  gun that all players and bots carry
                   If HEIST_DEVELOPER_HASH is set in the environment, clients of development builds can join with the
                   same value, even if their build differs from the server's

heist-dev --server --service URL [--title NAME] [--address A.B.C.D] [--port N] [--closed FILE] [--speed N]
                 [--data FOLDER]
                   Dedicated server for the matchmaking of a backend. Needs the backend's HEIST_MATCHMAKING_KEY and
                   HEIST_TITLE_SECRET_KEY in the environment. Options:
                   --title   title ID; by default the one that the backend assigns to this build
                   --address address for the clients, by default 127.0.0.1
                   --closed  drain mode: once this file exists, the server exits as soon as it has no players. It does
                             the same when another version of the program is installed in its place
                   --data    folder for its settings

heist-dev --backend [--port N] [--data FOLDER] [--certificate FILE --key FILE] [--ahead SECONDS]
heist-dev --backend --backup FILE [--data FOLDER]
                   Backend with accounts and matchmaking. Prints its port. Without a certificate, it serves only this
                   machine. Match servers must have the same HEIST_MATCHMAKING_KEY and HEIST_TITLE_SECRET_KEY in the
                   environment. --ahead sets its clock ahead, for tests. The second form copies the database, even
                   while the backend runs

heist-dev --client [--address A.B.C.D] [--port N] [--player FOLDER] [--name NAME] [--headless] [--speed N]
                   [--leave SECONDS] [--screenshot FILE [--at SECONDS] | --moments FOLDER | --clips FOLDER [--above]]
                   [--diary] [--record FOLDER] [--width N --height N] [--phone] [--language English|Russian] [--metrics]
                   Joins a server directly, without an account. Each player needs a folder of their own. Without a
                   window, a script plays. Options:
                   --leave   quits this many seconds into the round
                   --moments saves a screenshot of each screen and event of a match
                   --clips   saves image sequences of fights between others (see tools/clips)
                   --diary   logs all changes of the screen, voice lines, sounds and music, and which buttons can be
                             pressed
                   --record  saves the sound, with a file for each kind (see tools/audio-report)
                   --phone   shows touch controls
                   --metrics shows performance and network metrics

heist-dev --client --service URL [--player FOLDER] [--name NAME] [--headless] [--tutorial] [--matches N]
                   [--rematches N] ...
                   The same with an account. Without a window, a script plays this many matches, by default one, and
                   logs the account's state in the menu. --tutorial plays the tutorial first, --rematches stays for
                   rematches after the first match, and --stay SECONDS leaves each match early. HEIST_CA_FILE in the
                   environment names the certificate of your own certificate authority

heist-dev --scene NAME [--screenshot FILE | --views FOLDER [--turned DEGREES]] [--at SECONDS] [--width N --height N]
                       [--low | --quality Low|Medium|High|Ultra] [--show ELEMENT,...] [--press PATH,...]
                       [--language Russian] [--account [ITEM]] [--stand "X Y Z [YAW [PITCH]]"]
                   Shows a scene of data/scenes. Options:
                   --screenshot  renders without a window for the seconds of --at, saves a screenshot and prints the
                                 render times. The same happens without a display
                   --views       saves a screenshot for each child of the scene's object "Views"
                   --turned      saves a second one of each with the camera turned by this angle, to find flickering
                   --show        shows these views or UI elements
                   --press       clicks on the UI elements at these paths, such as "Tabs/Controls" (more in
                                 tools/menus.txt)
                   --account     logs in a player who has won some matches and owns the item, for the menus
                   --stand       start position in a map, and the view in degrees from north and upward

heist-dev --bot-matches [--map NAME] [--matches N] [--seed N] [--rank N] [--more-police N] [--weapon NAME]
                       [--speed N]
                   Runs matches of eight bots, by default as fast as the machine can. Prints a table, and a summary as
                   one line of JSON. --rank sets the player rank for which the bots are equipped. --more-police 16 gives
                   as many police as the horde mode has
)";

constexpr Role ROLES[] = {
    {"backend", RunBackendRole},
    {"server", RunDedicatedServer, true},
    {"client", RunDevelopmentClient, true},
    {"match", RunMatchOfEight, true},
    {"scene", ShowScene},
    {"bot-matches", RunBotMatches},
    {"", RunDevelopmentGame, true},
};

} // namespace

int main(int inCount, char** inArguments)
{
	return RunProgram(inCount, inArguments, USAGE, ROLES);
}
