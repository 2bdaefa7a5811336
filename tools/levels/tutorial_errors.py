"""Checks that what tutorials say and point at exists in the level where they do it."""
import json
import math
import re

from hotel import PRODUCT_KINDS, TABLES, Hotel, read_tables
from hotels import HOTELS, RULES
from levels import TABLE_OF
from table_errors import LOBBY_TUTORIALS

# Values in gameguide.json. game/guide/level_guide_config.h and game/level/session/guide_events.h define them.
WORK_DONE, TOUCH_AREA = 5, 6                                     # FinishType: the step ends after something happens in an area
ARRIVED_CHECK_IN, CHECK_IN, ARRIVED_CHECK_OUT, CHECK_OUT = 9, 10, 12, 13  # FinishType: after a guest does something
CALL_ROOM_SERVICE, FREE_ITEM, GUEST_LEAVES_ROOM = 8, 9, 10       # ActionType
AREA, OBJECTIVE, GUEST = 1, 5, 7                                 # HoleBindType: what a step points at

KINDS_WITHOUT_TUTORIAL = ("desk", "room", "suite", "kit", "photo") + PRODUCT_KINDS
IGNORED_WORDS = ("a", "b", "for", "of", "set", "two")            # in names of tools
SECONDS_PER_WORD = 0.5                                           # enough to read it twice


def sources():
    """The arguments of TutorialErrors, read from the game's files."""
    texts = json.loads((TABLES.parent / "texts/locale_en.json").read_text(encoding="utf-8"))
    hotels = {map_id: (Hotel(map_id), read_tables(f"Map{map_id}Config/mapconfigs.json")) for map_id in HOTELS}
    return (read_tables("GuideConfig/gameguide.json"), {row["Key"]: row["Value"] for row in texts}, hotels, read_tables("CommonConfig/game.json"),
            (TABLES.parents[1] / "game/guide/world_guides.cpp").read_text(encoding="utf-8"))


def words_of(text):
    """The words in lower case, without a final s, so that "rooms" and "room’s" match "room"."""
    return [re.sub(r"’?s$", "", word) for word in re.findall(r"[\w’]+", text.lower())]


def actions_of(step, *types):
    """The parameters of the step's actions of these types."""
    return [step.get(f"ActionParm{i}") for i in (1, 2) if step.get(f"ActionType{i}") in types]


class TutorialErrors:
    """`hotels`: {map id: (Hotel, tables)} in the order in which they are played. `lobby`: the source code of the lobby's tutorials."""

    def __init__(self, guide, texts, hotels, game, lobby):
        self.guide, self.texts, self.hotels, self.lobby, self.found = guide, texts, hotels, lobby, []
        self.settings, self.items = game["global"][0], {item["Id"]: item for item in game["items"]}
        self.tool_at = {map_id: {area.id: area.tool for area in hotel.areas} for map_id, (hotel, _) in hotels.items()}
        self.tools_called = {map_id: self.tools_by_word(map_id) for map_id in hotels}

    def tools_by_word(self, map_id):
        """{word: the tools of this hotel with the word in their name}"""
        tools = {}
        for tool in self.hotels[map_id][0].tools.values():
            if tool.name in self.tool_at[map_id].values():
                for word in {*words_of(self.name(map_id, tool.name)), *tool.picture.split("_")} - {*IGNORED_WORDS}:
                    tools.setdefault(word, set()).add(tool.name)
        return tools

    def name(self, map_id, tool):
        """The name that players read."""
        return self.texts.get(f"Map{map_id}_{'photo' if tool == 'camera' else tool}_name", "")

    def find(self):
        steps = {group["Id"]: [] for group in self.guide["group"]}
        for step in self.guide["step"]:
            steps[step["GroupId"]].append(step)
        explained = {}  # {level id: tools and rules that its tutorial points at}
        for group in self.guide["group"]:
            if level_id := int(group.get("TriggerValue1", 0)):
                explained[level_id] = self.check_tutorial(level_id, steps[group["Id"]])
        self.check_new_tools(explained)
        self.check_new_rules_and_goals(explained)
        self.check_welcomes()
        return self.found

    def want(self, good, *what):
        """Reports `what` unless `good`."""
        if not good:
            self.found.append("tutorial of " + " ".join(map(str, what)))

    def check_tutorial(self, level_id, steps):
        """Returns the tools that the steps point at, and ("rule", number) for an explained rule."""
        map_id, number = divmod(level_id, 1000)
        if map_id not in self.hotels or not 0 < number <= self.hotels[map_id][0].levels:
            self.want(False, level_id, "is for a level that doesn't exist")
            return set()
        tables, explained = self.hotels[map_id][1], set()
        rules = set.intersection(*({*tables[table][number - 1]["FailType"]} for table in TABLE_OF.values()))  # at every difficulty
        previous = {}
        for step in steps:
            where = f"{level_id}, step {step['StepId']},"
            points_at, target = step.get("HoleBindType"), step.get("HoleBindValue", 0)
            self.check_areas(where, map_id, number, step)
            self.check_guests(where, tables, level_id, step)
            for item in actions_of(step, FREE_ITEM):
                self.want(self.items[int(item)]["UnlockLevel"] <= level_id, where, "gives", item, "before it is unlocked")
            if points_at == AREA and target in self.tool_at[map_id]:
                tool = self.tool_at[map_id][target]
                explained.add(tool)
                self.check_names(where, map_id, tool, self.speech(step))
            if points_at == OBJECTIVE and target:  # 0: the goal, otherwise the rule
                self.want(rules, where, "explains a rule that the level doesn't have")
                explained |= {("rule", rule) for rule in rules}
            if step.get("DialogKey") != previous.get("DialogKey"):  # else the speech of the previous step stays
                words = self.speech(step).split()
                seconds = step.get("DelayEndTime") or math.inf
                self.want(not words or seconds >= 1 + SECONDS_PER_WORD * len(words), where, "disappears before players have read it")
            previous = step
        return explained

    def check_areas(self, where, map_id, number, step):
        """The areas that the step points at or waits for must be in the hotel and unlocked."""
        areas = []
        if step.get("FinishType") in (WORK_DONE, TOUCH_AREA):
            areas += [int(area) for area in step.get("FinishParm1", "").split(",") if area]
        if step.get("HoleBindType") == AREA:
            areas.append(step.get("HoleBindValue", 0))
        for area in areas:
            tool = self.tool_at[map_id].get(area)
            self.want(tool, where, "points at", area, "which isn't in the hotel")
            self.want(not tool or self.hotels[map_id][0].has(tool, number), where, "points at", tool, "before it is unlocked")

    def check_guests(self, where, tables, level_id, step):
        """The guests that the step needs must be among the tutorial's guests."""
        guests = actions_of(step, CALL_ROOM_SERVICE, GUEST_LEAVES_ROOM)
        if step.get("FinishType") in (ARRIVED_CHECK_IN, CHECK_IN, ARRIVED_CHECK_OUT, CHECK_OUT) and step.get("FinishParm1"):
            guests.append(step["FinishParm1"])
        if step.get("HoleBindType") == GUEST:
            guests.append(str(step.get("HoleBindValue", 0)))
        coming = {str(row["Id"]) for row in tables["hoteltimeline"] if row["LevelId"] == level_id}
        for guest in guests:
            self.want(guest in coming, where, "waits for guest", guest, "who doesn't come")

    def speech(self, step):
        return self.texts.get(step.get("DialogKey", "").removeprefix("&key."), "")

    def check_names(self, where, map_id, tool, speech):
        """The speech needn't name the tool that it points at, but it mustn't name only other tools."""
        named = [self.tools_called[map_id][word] for word in words_of(speech) if word in self.tools_called[map_id]]
        names_it = {tool} in named  # with a word that no other tool has in its name
        names_others = any(tool not in tools for tools in named)
        self.want(names_it or not names_others, where, f"points at {self.name(map_id, tool)}, but says:", speech)

    def check_new_tools(self, explained):
        """The first hotel with a kind of tool must explain it in the level that unlocks it."""
        seen = {*KINDS_WITHOUT_TUTORIAL}
        for map_id, (hotel, _) in self.hotels.items():
            for tool in sorted(hotel.tools.values(), key=lambda tool: tool.unlock):
                level_id = map_id * 1000 + tool.unlock
                self.want(tool.kind in seen or tool.name in explained.get(level_id, ()), level_id, "doesn't explain", tool.name)
                seen.add(tool.kind)
            if hotel.has("photo"):
                level_id = map_id * 1000 + hotel.tools["photo"].unlock
                self.want("lovers" in explained.get(level_id, ()), level_id, "doesn't explain photographs at the table for two")

    def check_new_rules_and_goals(self, explained):
        """The first level with a rule or goal must explain it. The lobby's tutorials explain some rules before their level."""
        seen = {RULES[rule] for rule in LOBBY_TUTORIALS["rules"].values()}
        for _, tables in self.hotels.values():
            for row in tables["level"]:
                for name, rule in RULES.items():
                    if rule in row["FailType"] and rule not in seen:
                        seen.add(rule)
                        self.want(("rule", rule) in explained.get(row["LevelId"], ()), row["LevelId"], "doesn't explain its rule", name)
        for goal in ("LockLike", "LockSmile", "LockRoomType"):  # the first level with this goal
            self.want(self.settings[goal] in explained, self.settings[goal], "is missing, though it has a new goal")

    def check_welcomes(self):
        """The welcome in a hotel mustn't mention tools that only other hotels have."""
        names = {map_id: {" ".join(words_of(self.name(map_id, tool))) for tool in hotel.tools} for map_id, (hotel, _) in self.hotels.items()}
        for level_id, first_row, count in re.findall(r"AtLevel, (\d+), Talks\((\d+), (\d+)\)", self.lobby):
            own = names.get(int(level_id) // 1000)
            if not own:
                continue
            # A name of one word, such as "soup", may also be an ordinary word.
            others = {name for name in set().union(*names.values()) - own if " " in name}
            for row in range(int(first_row), int(first_row) + int(count)):
                speech = " ".join(words_of(self.texts.get(f"Tutorial_text_{row}", "")))
                for name in sorted(others):
                    self.want(name not in speech, level_id, "speaks of a", name)
