"""How far it is from one place of a hotel to another, by the ways of its map."""
import heapq

UNIT = 768 / 1080  # maps are drawn in pixels, walking speeds are in the game's units


def ways_of(drawing):
    at = {point["id"]: (point["x"], point["y"]) for point in drawing["points"]}
    ways = {point: [] for point in at}

    def add(start, end):
        (x, y), (to_x, to_y) = at[start], at[end]
        ways[start].append((end, ((x - to_x) ** 2 + (y - to_y) ** 2) ** 0.5 * UNIT))

    both = [tuple(way[:2]) for way in drawing["ways"]]
    keys = drawing["key_points"]
    if "ElvatorUpPoint" in keys:
        both.append((keys["ElvatorDownPoint"], keys["ElvatorUpPoint"]))
    for start, end in both:
        add(start, end)
        add(end, start)
    for start, end in drawing.get("one_ways", []):
        add(start, end)
    return ways


def distances(ways, start):
    """{point: distance}"""
    known, queue = {start: 0.0}, [(0.0, start)]
    while queue:
        so_far, point = heapq.heappop(queue)
        if so_far > known[point]:
            continue
        for end, length in ways[point]:
            if so_far + length < known.get(end, float("inf")):
                known[end] = so_far + length
                heapq.heappush(queue, (so_far + length, end))
    return known


def measure(hotel):
    """{place: {place: distance}}: of its areas and key points."""
    places = {area.name: area.point for area in hotel.areas} | hotel.map["key_points"]
    ways = ways_of(hotel.map)
    walks = {}
    for name, point in places.items():
        known = distances(ways, point)
        walks[name] = {other: known[end] for other, end in places.items() if end in known}
    return walks
