import { shuffleArray } from '~/foundation/format/shuffle';

/** Each key has two texts: `questions:KEY` is an example's title, and `questions:KEY_description` its question. */
const PROMPT_EXAMPLE_KEYS = [
  'recipes_for_dinner',
  'short_message_for_airbnb',
  'route_for_the_trip',
  'cover_letter_for_the_position',
  'resignation_letter_to_employer',
  'in_simple_words_as_a_tutor',
  'happy_birthday_greeting_full_of_puns',
  'what_can_i_make_from_them_for_lunch',
  'make_ten_healthy_meals',
  'make_a_training_plan',
  'write_a_poem_or_song_for_children',
  'continue_the_joke',
  'describe_eight_products_in_supermarkets',
  'escribe_six_effective_yoga_poses', // misspelt in the texts of every language
  'best_acting_system',
  'want_to_learn_systems_thinking',
  'survey_methods_exist',
  'technical_book_in_one_day',
  'resume',
  'travel_plan',
  'test_for_students',
  'meaning_of_words',
  'new_technologies',
  'types_of_diets',
  'how_to_eat_right',
  'culinary_trends',
  'where_to_go',
  'complex_concepts',
  'operating_principles',
];

const SHOWN = 4;

/** Returns the text keys of a few example questions, chosen at random. */
export const choosePromptExamples = (): string[] => shuffleArray([...PROMPT_EXAMPLE_KEYS]).slice(0, SHOWN);
