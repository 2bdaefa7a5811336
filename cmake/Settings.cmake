# Keys, secrets and addresses that belong to a build and not to the code. The values here serve development; a released build
# gets its own, for example from its pipeline: cmake -DVANTREL_PROFILE_KEY=...
#
# A build must keep the profile's key, start value and player-id offset of the build whose players' data it reads.

set(VANTREL_PROFILE_KEY "development-profile-key-32-bytes" CACHE STRING "32 bytes: enciphers the stored profile")
set(VANTREL_PROFILE_IV "development-iv16" CACHE STRING "16 bytes: its start value")
set(VANTREL_PLAYER_ID_OFFSET "4660" CACHE STRING "Added to a player id before it is shown; below 2^24")
set(VANTREL_PRIVACY_URL "https://example.com/privacy" CACHE STRING "The privacy policy's address")
set(VANTREL_STORE_URL "https://example.com/vantrel" CACHE STRING "Where players get a newer app")
set(VANTREL_PAGE_URL "https://example.com/vantrel-page" CACHE STRING "The game's page on Facebook")
set(VANTREL_PAGE_ID "development-page" CACHE STRING "Its id there")
set(VANTREL_TRACKER_URL "https://example.com/tracker/" CACHE STRING "Links that tell where players come from begin with it; ends with /")
set(VANTREL_FACEBOOK_PICTURES "https://example.com/facebook" CACHE STRING "Where friends' pictures are, for released builds: /ID/picture follows")
set(VANTREL_API_SERVER "https://example.com" CACHE STRING "Game server of released builds; without / at its end")
set(VANTREL_API_SERVER_TEST "http://127.0.0.1:8080" CACHE STRING "The same for all other builds: ./serve answers there")
set(VANTREL_API_SECRET "development-secret" CACHE STRING "What the game and that server know: enciphers their messages")
set(VANTREL_API_SECRET_TEST "development-secret" CACHE STRING "The same for the test server")
set(VANTREL_RES_SERVER "https://example.com/res/" CACHE STRING "Resource server of released builds; ends with /")
set(VANTREL_RES_SERVER_TEST "http://127.0.0.1:8080/" CACHE STRING "The same for all other builds: ./serve answers there")
set(VANTREL_PACK_SECRET "" CACHE STRING "Enciphers the resource packs; empty: everybody can read them")
set(VANTREL_TEST_STORE_KEY "development-store-key" CACHE STRING "Signs the receipts of the test store")
set(VANTREL_PLUGINS_KEY "development-key!" CACHE STRING "16 bytes: enciphers the configuration of the plug-ins")

foreach(server VANTREL_API_SERVER VANTREL_API_SERVER_TEST)
  string(REGEX REPLACE "/$" "" ${server} "${${server}}")  # the paths of its commands begin with one
endforeach()

configure_file(${CMAKE_SOURCE_DIR}/cmake/build_settings.h.in ${CMAKE_BINARY_DIR}/generated/build_settings.h)
include_directories(${CMAKE_BINARY_DIR}/generated)
