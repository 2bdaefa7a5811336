"""A test player: plays one level of the tables by the game's rules, without a picture.

It knows walking, queues, both desks, patience, hands, waves of orders, cooling, machines, shows and couples. It leaves out what
costs no time: animations, guides, boosters, the taxi.
"""
import heapq
import itertools
import random
from dataclasses import dataclass, field

from hotel import PRODUCT_KINDS
from walks import measure

DROP, MISS_ORDER, MISS_GUEST, WRONG_ROOM, CANCEL = range(1, 6)  # FailType
RULE_PAYS = {DROP: "ItemMultiplier", MISS_ORDER: "OrderMultiplier", MISS_GUEST: "GuestMultiplier",
             WRONG_ROOM: "NoUnmatchMultiplier", CANCEL: "NoCleanStepMultiplier"}


@dataclass
class Skill:
    notice: float  # seconds until a call is seen
    tap: float     # seconds for a tap
    plans: float   # how often two errands are done on one way
    slips: float   # how often an errand goes wrong
    careful: bool = True  # thinks of patience, not only of who came first


PLAYERS = dict(good=Skill(0.6, 0.3, 0.95, 0.002), average=Skill(1.4, 0.6, 0.6, 0.008), poor=Skill(2.8, 1.1, 0.25, 0.025, careful=False))


class House:
    """One hotel's tables, looked up as the level does."""

    def __init__(self, hotel, tables, game, world):
        self.hotel, self.walks = hotel, measure(hotel)
        self.map = next(row for row in world["maps"] if row["MapId"] == hotel.id)
        self.settings = game["global"][0]
        self.upgrades = {(row["ItemId"], row["Level"]): row for row in tables["upgrade"]}
        self.groups = {row["Id"]: row for row in tables["guestgroup"]}
        self.special_guests = {}
        for row in tables["specialguest"]:
            self.special_guests.setdefault(row["LevelId"], []).append(row)
        self.place = {area.tool: area.name for area in hotel.areas}
        self.rooms = {area.name: area.tool for area in hotel.areas if area.tool.startswith("room_")}
        self.maker = {item: tool for tool in hotel.tools for item in hotel.goods_of(tool)}
        self.tool = {tool.id: name for name, tool in hotel.tools.items()}

    def time(self, start, end, speed):
        return self.walks[start][end] / speed


@dataclass(eq=False)
class Guest:
    group: dict
    wish: str = ""  # kind of room
    orders: int = 0
    plays: int = 0
    vending: bool = False
    show: bool = False
    room: str = ""
    may_order_at: float = 0
    sad: bool = False
    cooling: float = field(init=False)

    def __post_init__(self):
        self.cooling = self.group["HotDuration"]

    @property
    def speed(self):
        return self.group["MoveSpeed"]


@dataclass(eq=False)
class Need:
    """What somebody waits for."""
    kind: str  # in, out, room, dirty, sofa, table, work
    guest: Guest
    place: str
    born: float
    patience: list
    item: int = 0
    tool: str = ""
    open: bool = True
    taken: bool = False
    done: bool = False

    @property
    def due(self):
        return self.born + (sum(self.patience) if self.patience else 25)

    def step(self, now):
        """0 green, 1 yellow, 2 red"""
        return next((i for i in range(len(self.patience)) if now - self.born < sum(self.patience[:i + 1])), 2)


def by_weight(values, weights, count):
    """The values as often as their weights say, the rest the last one."""
    shares = []
    for value, weight in list(zip(values, weights))[:-1]:
        shares += [value] * int(weight / sum(weights) * count)
    return shares + [values[-1]] * (count - len(shares)) if values else []


class Game:
    """One go at a level. `owned`: {tool: its step}."""

    def __init__(self, house, level, owned, player, seed):
        self.house, self.level, self.owned = house, level, owned
        self.skill, self.random = PLAYERS[player], random.Random(seed)
        self.now, self.events, self.order = 0.0, [], itertools.count()
        self.money = self.likes = self.smiles = self.rooms_matched = self.love = 0
        self.missed = self.green = self.needs = 0
        self.rules, self.failed, self.guests_left = level["FailType"], 0, level["GuestCount"]
        self.counts_likes, self.counts_smiles, self.counts_rooms = (
            level["LevelId"] >= house.settings[gate] for gate in ("LockLike", "LockSmile", "LockRoomType"))
        # staff
        self.open, self.clerk_busy, self.waiter_busy, self.waiter_at = [], False, False, "SpawnWaiter"
        # the lobby
        self.lobby, self.checking_in, self.checking_out, self.choosing = [], [], [], None
        self.rooms = {place: "free" for place in house.rooms}  # free, used, resting, dirty
        # goods that lie ready, by when
        self.ready = {}
        for item, tool in house.maker.items():
            row = self.step_of(tool)
            if house.hotel.tools[tool].kind in PRODUCT_KINDS and row["Slots"]:
                self.ready[item] = [row["TimeCost"] * (i + 1) for i in range(row["Slots"])]
        # places to visit
        self.fountain_until = self.show_until = -1.0
        self.cooling, self.audience = [], []
        self.machines_used, self.machine_line = 0, []
        self.vending_guest, self.vending_line, self.vending_stock = None, [], 0
        # room service
        self.inside, self.searching, self.next_wave_at, self.served_now = [], 0, 0, 0

    def step_of(self, tool):
        return self.house.upgrades[self.house.hotel.tools[tool].id, self.owned.get(tool, 0)]

    def later(self, seconds, what, *args):
        heapq.heappush(self.events, (self.now + seconds, next(self.order), what, args))

    def walk(self, guest, start, end, then, *args):
        self.later(self.house.time(start, end, guest.speed), then, *args)

    def play(self):
        self.invite()
        while self.events and self.guests_left and not self.failed:
            time, _, what, args = heapq.heappop(self.events)
            if time > self.level["TimeOut"]:
                self.now = self.level["TimeOut"]
                break
            self.now = time
            what(*args)
        return self.result()

    def invite(self):
        level, count = self.level, self.level["GuestCount"]
        wishes = by_weight([self.house.tool[room] for room in level["RoomType"]], level["RoomTypeWeight"], count)
        groups = by_weight(level["GuestTypeGroup"], level["GuestTypeGroupWeight"], count)
        buys = [i < int(level["VendingRatio"] * count) for i in range(count)]
        stage = self.house.hotel.tools.get("stage")
        has_show = stage is not None and stage.id in level["SpecialServiceArea"]
        shows = [has_show and i < int(level["SpecialServiceRatio"] * count) for i in range(count)]
        for some in (wishes, groups, buys, shows):
            self.random.shuffle(some)
        plays = (level["SlotCount"] + [0] * count)[:count]
        self.coming = [(after, Guest(self.house.groups[group], *rest)) for after, group, *rest in
                       zip(level["GuestTimeline"], groups, wishes, level["RoomOrderCount"], plays, buys, shows)]
        self.services = by_weight(level["RoomServiceItems"], level["RoomServiceWeight"], sum(level["RoomOrderCount"]))
        self.random.shuffle(self.services)
        self.waves = list(zip(level["GeneratorCount"], level["GeneratorCondition"], level["GeneratorTimeLimit"]))
        self.random.shuffle(self.waves)
        self.later(self.coming[0][0], self.arrive)
        for special in self.house.special_guests.get(level["LevelId"], []):
            self.later(special["Spawn"], self.visit, special)

    def result(self):
        goal = (self.money, self.likes, self.smiles, self.rooms_matched)[self.level["ObjectiveType"]]
        pays = self.house.map
        coins = (self.money + self.likes * pays["LikeMultiplier"] + self.smiles * pays["SmileMultiplier"]
                 + self.rooms_matched * pays["RoomMultiplier"] + sum(pays[RULE_PAYS[rule]] for rule in self.rules))
        return dict(won=not self.failed and goal >= self.level["ObjectiveValue"], goal=goal, failed=self.failed, time=self.now + 2,
                    coins=coins * (2 if self.level["LevelType"] else 1), calm=self.green / max(1, self.needs), missed=self.missed)

    def fail(self, rule):
        if rule in self.rules:
            self.failed = self.failed or rule

    # ---- guests

    def arrive(self):
        guest = self.coming[0][1]
        waiting = sum(bool(other.cooling) == bool(guest.cooling) for other in self.lobby)
        if waiting >= (3 if guest.cooling else 4):
            return self.later(0.3, self.arrive)
        self.coming.pop(0)
        self.lobby.append(guest)
        if guest.cooling:
            self.walk(guest, "GuestEnter", "FountainQueue1", self.sit_down_to_cool, guest)
        else:
            self.walk(guest, "GuestEnter", "CheckIn", self.check_in, guest)
        if self.coming:
            self.later(self.coming[0][0], self.arrive)

    def want(self, kind, guest, place, extra_patience=0, item=0, tool=""):
        patience = list(guest.group["Patience"]) if guest else []
        need = Need(kind, guest, place, self.now, patience, item, tool)
        if patience:
            patience[0] += extra_patience
            self.needs += 1
            self.later(sum(patience), self.lose, need)
        self.open.append(need)
        self.later(self.skill.notice * self.random.uniform(0.6, 1.5), self.look)
        return need

    def check_in(self, guest):
        """A wish for a kind of room that can't be had becomes another one."""
        possible = [kind for place, kind in self.house.rooms.items() if self.rooms[place] != "used"]
        if possible and guest.wish not in possible:
            guest.wish = possible[0]
        self.checking_in.append(self.want("in", guest, "CheckIn"))

    def check_out(self, guest):
        self.checking_out.append(self.want("out", guest, "CheckOut"))

    def served(self, need, prices):
        need.open = False
        step = need.step(self.now)
        self.money += prices[step]
        self.green += step == 0
        self.likes += step == 0 and self.counts_likes
        need.guest.sad = need.guest.sad or step > 0

    def lose(self, need):
        if not need.open:
            return
        guest, need.open = need.guest, False
        guest.sad = True
        self.missed += 1
        self.fail(MISS_ORDER)
        if need.kind == "in":
            self.fail(MISS_GUEST)
            self.checking_in.remove(need)
            self.lobby.remove(guest)
            self.choosing = None if self.choosing is need else self.choosing
            self.guests_left -= 1
        elif need.kind == "out":
            self.checking_out.remove(need)
            self.guests_left -= 1
        elif need.kind == "room":
            self.served_now -= 1
            self.later(2, self.after_service, guest)
        else:
            self.later(2, self.after_machine, need)
        self.look()

    def to_room(self, guest):
        if guest.show:
            guest.show = False
            self.walk(guest, "CheckIn", "StageQueue1", self.sit_down_to_watch, guest)
        else:
            self.walk(guest, "CheckIn", guest.room, self.settle, guest)

    def settle(self, guest):
        if guest.orders:
            if not self.inside and not self.searching:
                self.later(2, self.hand_out_orders)
            self.inside.append(guest)
            guest.may_order_at = self.now + self.random.uniform(2, 3)
        else:
            self.rooms[guest.room] = "resting"
            self.later(self.random.uniform(6, 7), self.leave_room, guest)

    def after_service(self, guest):
        guest.may_order_at = self.now + self.random.uniform(2, 3)
        if not guest.orders:
            self.rooms[guest.room] = "resting"
            self.later(self.random.uniform(2, 3), self.leave_room, guest)

    def leave_room(self, guest):
        self.inside = [other for other in self.inside if other is not guest]
        self.rooms[guest.room] = "dirty"
        self.want("dirty", None, guest.room, item=self.house.hotel.items["cleaning_kit"])
        if guest.vending:
            guest.vending = False
            self.walk(guest, guest.room, "SouvenirQueue1", self.buy, guest)
        elif guest.plays:
            self.walk(guest, guest.room, "SlotQueue1", self.play_machine, guest)
        else:
            self.walk(guest, guest.room, "CheckOut", self.check_out, guest)

    def hand_out_orders(self):
        """The waves of orders: each looks for enough guests, then waits for its pause or for its last order."""
        self.searching += 0.5
        self.later(0.5, self.hand_out_orders)
        if not self.waves or self.now < self.next_wave_at or (self.next_wave_at < 0 and self.served_now > 0):
            self.searching = 0.5
            return
        count, pause, limit = self.waves[0]
        waiting = {need.guest for need in self.open if need.open}
        able = [guest for guest in self.inside if guest.orders and guest.may_order_at <= self.now and guest not in waiting]
        possible = min(len(able), self.level["RoomServiceLimit"] - self.served_now)
        if possible >= count:
            self.waves.pop(0)
        elif self.searching <= limit and any(need.open for need in self.open):
            return
        else:
            self.searching = 0.5
            if possible < 1:
                return self.waves.append(self.waves.pop(0))
            self.waves[0] = (count - possible, pause, limit)
            count = possible
        for guest in self.random.sample(able, count):
            guest.orders -= 1
            self.served_now += 1
            extra = self.step_of(self.house.rooms[guest.room])["Patience"]
            self.later(0.1, self.want, "room", guest, guest.room, extra, self.services.pop())
        self.searching, self.next_wave_at = 0.5, self.now + pause if pause else -1

    # ---- places that guests visit

    def call_staff(self, tool):
        if not any(need.open and need.tool == tool for need in self.open):
            self.want("work", None, self.house.place[tool], tool=tool)

    def sit_down_to_cool(self, guest):
        self.cooling.append(guest)
        self.cool(guest)

    def cool(self, guest):
        runs = self.fountain_until - self.now
        if runs <= 0:
            self.call_staff("fountain")
        elif runs >= guest.cooling:
            self.later(guest.cooling, self.cooled, guest)
        else:
            guest.cooling -= runs
            self.later(runs + 0.1, self.cool, guest)

    def cooled(self, guest):
        guest.cooling = 0
        self.cooling.remove(guest)
        self.walk(guest, "FountainQueue1", "CheckIn", self.check_in, guest)

    def sit_down_to_watch(self, guest):
        self.audience.append(guest)
        if self.show_until > self.now:
            self.watch()
        else:
            self.call_staff("stage")

    def watch(self):
        for guest in self.audience:
            self.later(self.random.uniform(*guest.group["WatchDuration"]), self.watched, guest)
        self.audience = []

    def watched(self, guest):
        self.money += self.step_of("stage")["Cost"][0]
        self.walk(guest, "StageQueue1", guest.room, self.settle, guest)

    def play_machine(self, guest):
        machines = sum(area.tool == "slot" for area in self.house.hotel.areas)
        if self.machines_used >= min(self.step_of("slot")["ToolCount"], machines):
            return self.machine_line.append(guest)
        self.machines_used += 1
        self.later(1, self.want, "work", guest, "Slot_1", 0, 0, "slot")

    def buy(self, guest):
        if self.vending_guest:
            return self.vending_line.append(guest)
        self.vending_guest = guest
        self.want("work", guest, self.house.place["vending"], tool="vending")

    def after_machine(self, need):
        guest = need.guest
        if need.tool == "slot":
            guest.plays = max(0, guest.plays - 1) if need.done else 0
            if guest.plays:
                return self.want("work", guest, "Slot_1", tool="slot")
            self.machines_used -= 1
            self.walk(guest, "SlotQueue1", "CheckOut", self.check_out, guest)
            if self.machine_line:
                self.play_machine(self.machine_line.pop(0))
        elif need.tool == "vending":
            self.vending_guest = None
            if guest.plays:
                self.walk(guest, "SouvenirQueue1", "SlotQueue1", self.play_machine, guest)
            else:
                self.walk(guest, "SouvenirQueue1", "CheckOut", self.check_out, guest)
            if self.vending_line:
                self.buy(self.vending_line.pop(0))

    def visit(self, special):
        """Somebody who comes for the sofa or the couple's table, and orders there."""
        guest = Guest(self.house.groups[special["GuestGroup"]])
        orders = by_weight(special["OrderItems"] + special["OrderService"], special["ItemsWeight"], special["OrderCount"])
        self.random.shuffle(orders)
        seat, kind = ("lovers", "table") if special["GuestType"] else ("rest", "sofa")
        place, extra = self.house.place[seat], self.step_of(seat)["Patience"]
        time = self.house.time("GuestEnter", place, guest.speed) + self.random.uniform(*special["WaitTime"])
        for order in orders:
            tool = "" if order in special["OrderItems"] else self.house.tool[order]
            self.later(time, self.want, kind, guest, place, extra, 0 if tool else order, tool)
            time += self.random.uniform(*special["OrderInterval"])

    # ---- what the player does when somebody of the staff has nothing to do

    def look(self):
        self.open = [need for need in self.open if need.open]
        if not self.clerk_busy:
            self.send_clerk()
        if not self.waiter_busy:
            known = [need for need in self.open
                     if need.kind not in ("in", "out") and need.tool != "photo" and not need.taken and self.has_seen(need)]
            if known:
                self.send_waiter(known)

    def has_seen(self, need):
        return need.born + self.skill.notice * 0.5 <= self.now

    def send_clerk(self):
        photos = [need for need in self.open if need.tool == "photo" and not need.taken]
        first = self.checking_out[:1] + ([] if self.choosing else self.checking_in[:1]) + photos[:1]
        first = [need for need in first if self.has_seen(need)]
        if not first:
            return
        need = min(first, key=lambda need: need.due if self.skill.careful else need.born)
        self.clerk_busy = need.taken = True
        work = self.step_of("reception")["TimeCost"]
        if need.tool == "photo":
            there = self.house.time("CheckIn", need.place, self.house.settings["ReceptionistMoveSpeed"])
            work = self.house.upgrades[self.house.hotel.tools["photo"].id, 0]["TimeCost"] + there * 2
        self.later(self.skill.tap + work, self.clerk_done, need)

    def clerk_done(self, need):
        self.clerk_busy = False
        if need.open and need.kind == "in":
            self.choosing = need
            self.later(self.skill.tap, self.give_room)
        elif need.open and need.kind == "out":
            self.checking_out.remove(need)
            self.served(need, self.step_of(self.house.rooms[need.guest.room])["Cost2"])
            self.smiles += not need.guest.sad and self.counts_smiles
            self.guests_left -= 1
        elif need.open:
            self.please_couple(need)
        self.look()

    def give_room(self):
        need = self.choosing
        if not need or not need.open:
            return
        guest = need.guest
        free = [place for place, state in self.rooms.items() if state == "free"]
        right = [place for place in free if self.house.rooms[place] == guest.wish]
        matters = self.counts_rooms and (self.level["ObjectiveType"] == 3 or WRONG_ROOM in self.rules)
        waits_for_right = matters and self.skill.careful and not right and need.due - self.now > 8
        if not free or waits_for_right:
            return self.later(0.4, self.give_room)
        slips = not right or self.random.random() <= self.skill.slips * 4
        guest.room, self.choosing = self.random.choice(free if slips else right), None
        self.checking_in.remove(need)
        self.lobby.remove(guest)
        self.rooms[guest.room] = "used"
        match = self.house.rooms[guest.room] == guest.wish and self.counts_rooms
        prices = self.step_of(self.house.rooms[guest.room])["Cost1"]
        self.served(need, [price + match * self.house.map["RoomTypePlus"] for price in prices])
        self.rooms_matched += match
        if self.counts_rooms and not match:
            self.fail(WRONG_ROOM)
        self.to_room(guest)
        self.look()

    def urgency(self, need):
        if not self.skill.careful:
            return need.born
        if need.kind == "dirty":  # a clean room matters when none is left
            return need.born + (6, 18, 30, 40, 40)[sum(state == "free" for state in self.rooms.values())]
        return need.due - 8

    def send_waiter(self, known):
        """One errand, or two when both are something to bring."""
        errands = [min(known, key=self.urgency)]
        others = [need for need in known if need.item and need is not errands[0]]
        if errands[0].item and others and self.random.random() < self.skill.plans:
            errands.append(min(others, key=self.urgency))
        way = []
        for need in errands:
            need.taken = True
            if need.item:
                way.append((self.house.place[self.house.maker[need.item]], self.fetch, need))
        for need in errands:
            if need.tool == "vending" and not self.vending_stock:
                way.append((self.house.place["supply"], self.refill, need))
            way.append((self.house.place["musician"] if need.tool == "musician" else need.place, self.serve, need))
        if self.random.random() < self.skill.slips:
            way.insert(0, (way[0][0], self.slip, errands[0]))
        self.waiter_busy = True
        self.later(self.skill.tap, self.go_on, way)

    def go_on(self, way):
        if not way:
            self.waiter_busy = False
            return self.look()
        place, what, need = way[0]
        time = self.house.time(self.waiter_at, place, self.house.settings["WaiterMoveSpeed"]) + 0.1
        self.waiter_at = place
        self.later(time, self.work, what, need, way[1:])

    def work(self, what, need, way):
        self.later(what(need), self.go_on, way)

    # What the waiter does at a place; each answers how long it takes.

    def slip(self, need):
        """The wrong thing: thrown away, and the way was for nothing."""
        self.fail(DROP if self.random.random() < 0.7 else CANCEL)
        return 2

    def fetch(self, need):
        if need.item not in self.ready:
            return 0.1
        ready = self.ready[need.item]
        wait = max(0, ready.pop(0) - self.now)
        ready.append(max(ready[-1] if ready else 0, self.now + wait) + self.step_of(self.house.maker[need.item])["TimeCost"])
        return wait

    def refill(self, need):
        self.vending_stock = self.step_of("vending")["Slots"]
        return self.step_of("supply")["TimeCost"]

    def serve(self, need):
        if not need.open:
            return 0
        if need.kind == "dirty":
            seconds = self.house.upgrades[need.item, self.owned.get("cleaning_kit", 0)]["TimeClean"]
            self.later(seconds, self.cleaned, need)
            return seconds
        if need.kind == "work":
            seconds = self.step_of(need.tool)["TimeCost"]
            self.later(seconds, self.worked, need)
            return seconds
        if need.kind == "table":
            self.please_couple(need)
            return 0.1
        self.served(need, self.house.upgrades[need.item, self.owned.get(self.house.maker[need.item], 0)]["Cost"])
        if need.kind == "room":
            self.served_now -= 1
            self.later(2, self.after_service, need.guest)
        return 0.1

    def please_couple(self, need):
        """Love fills the bar, the bar pays towards the goal."""
        thing = need.item or self.house.hotel.tools[need.tool].id
        tool = "lovers" if need.tool == "photo" else need.tool or self.house.maker[need.item]
        row = self.house.upgrades[thing, self.owned.get(tool, 0)]
        self.served(need, row["Cost"])
        before, self.love = self.love, self.love + row["LoveBonus"] + self.step_of("lovers")["LoveBonus"]
        mark, counted = 0, ("money", "likes", "smiles", "rooms_matched")[self.level["ObjectiveType"]]
        for value, reward in zip(self.level["LoveProcessValue"], self.level["LoveProcessReward"]):
            mark += value
            if before < mark <= self.love:
                setattr(self, counted, getattr(self, counted) + reward)

    def cleaned(self, need):
        need.open, self.rooms[need.place] = False, "free"
        self.look()

    def worked(self, need):
        if not need.open:
            return
        need.done = True
        if need.tool == "fountain":
            need.open, self.fountain_until = False, self.now + self.step_of("fountain")["TimeLast"]
            for guest in list(self.cooling):
                self.cool(guest)
        elif need.tool == "stage":
            need.open, self.show_until = False, self.now + self.step_of("stage")["TimeLast"]
            self.watch()
        else:
            self.vending_stock -= need.tool == "vending"
            self.served(need, self.step_of(need.tool)["Cost"])
            self.later(self.step_of("slot")["TimeLast"] if need.tool == "slot" else 0.1, self.after_machine, need)
